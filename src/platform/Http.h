#pragma once
#include "base/callback.h"
#include "base/value.h"

#include <string>
#include <vector>

struct HttpRequest {
    std::string url;                        // http or https
    Value query = {};                       // an object: its fields are added to the address
    Value form = {};                        // an object: its fields are posted as a form
    std::string body = {};                  // or these bytes are posted, with a Content-Type among the headers
    std::vector<std::string> headers = {};  // "Name: value"
    std::string file = {};                  // where the answer is written, for what is too large to hold
    int idle = 30000;                       // milliseconds without a byte until it is given up
    int longest = 60000;  // for the whole answer, unless it is written to a file; 0: as long as bytes come
};

struct HttpAnswer {
    int status = 0;     // 0: none came
    std::string body;   // empty when it was written to a file
    std::string error;  // why it can't be used; a status like 404 is an error as well
    bool ok() const { return error.empty(); }
};

// Asks web servers. Answers arrive as a callback that takes an HttpAnswer, between frames and never before send()
// returns. Requests end silently with the owner of the callback; without a callback nobody waits for the answer.
struct Http {
    // `progress` takes the bytes that came and how many there will be, 0 while that isn't known.
    static int send(HttpRequest request, const Callback& answered = {}, const Callback& progress = {});
    static void cancel(int request);

    // Once a frame; a loading screen may do it more often.
    static void poll();
};

// Fields as they stand in an address or a form: "name=value&name=value", all but plain letters and digits encoded.
std::string urlFields(const Value& fields);
std::string urlEncode(std::string_view text);

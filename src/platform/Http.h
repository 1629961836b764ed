#pragma once
#include "base/callback.h"
#include "base/value.h"

#include <string>
#include <vector>

// A request to a web server. Without `form` and `body` it is a GET request, else a POST request.
struct HttpRequest {
    std::string url;                        // begins with http:// or https://
    Value query = {};                       // an object; its fields are added to the address
    Value form = {};                        // an object; its fields are posted as a form
    std::string body = {};                  // the bytes to post; `headers` should then contain a Content-Type
    std::vector<std::string> headers = {};  // lines such as "Name: value"
    std::string file = {};                  // if not empty, the answer is written into this file, for large downloads
    int idle = 30000;                       // the request fails if no byte arrives for so many milliseconds
    int longest = 60000;  // the request fails if it takes more milliseconds; 0: no limit. Ignored for files
};

struct HttpAnswer {
    int status = 0;     // the HTTP status; 0 if the server hasn't answered
    std::string body;   // empty if the answer was written into a file
    std::string error;  // an error message; not empty for an HTTP status such as 404 as well
    bool ok() const { return error.empty(); }
};

// Sends requests to web servers.
struct Http {
    // Sends a request and returns its id. `answered` gets an HttpAnswer. It is called between two frames, and never
    // before send() returns. `progress` gets the number of bytes that have arrived, and the size of the answer or 0 if
    // that isn't known. If the owner of `answered` ends, the request is cancelled. A request without `answered` is sent
    // anyway.
    static int send(HttpRequest request, const Callback& answered = {}, const Callback& progress = {});
    static void cancel(int request);

    // Has to be called once a frame. A loading screen may call it more often.
    static void poll();
};

// Writes the fields of an object as in an address or a form: "name=value&name=value".
std::string urlFields(const Value& fields);
// Replaces all characters except plain letters, digits and - . _ ~ by codes such as %20.
std::string urlEncode(std::string_view text);

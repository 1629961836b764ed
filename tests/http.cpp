#include "platform/Http.h"
#include "base/owner.h"
#include "folders.h"
#include "platform/MultipartBody.h"
#include "WebServer.h"

#include <chrono>
#include <filesystem>

namespace {

constexpr size_t largeSize = 30 << 20;

// Receives the answers to requests, and their progress.
struct Receiver : Owner {
    std::vector<HttpAnswer> answers;
    size_t receivedBytes = 0, totalBytes = 0;
    void take(const HttpAnswer& answer) { answers.push_back(answer); }
    void progress(size_t received, size_t total) {
        receivedBytes = received;
        totalBytes = total;
    }
};

// Returns the reply of the test's web server to a request. Paths without a reply of their own get back the text of the
// request.
std::string answerTo(const std::string& request) {
    if (request.starts_with("GET /silent")) return "";
    if (request.starts_with("GET /missing")) return WebServer::reply("none", "404 Not Found");
    if (request.starts_with("GET /moved")) return "HTTP/1.1 302 Found\r\nLocation: /here\r\nContent-Length: 0\r\n\r\n";
    if (request.starts_with("GET /away"))
        return "HTTP/1.1 302 Found\r\nLocation: file:///etc/hostname\r\nContent-Length: 0\r\n\r\n";
    if (request.starts_with("GET /cut")) return "HTTP/1.1 200 OK\r\nContent-Length: 9\r\nConnection: close\r\n\r\nhalf";
    if (request.starts_with("GET /large")) return WebServer::reply(std::string(largeSize, 'x'));
    return WebServer::reply(request);
}

struct Web : OwnFolders {
    WebServer server{answerTo};
    Receiver receiver;

    // Waits until so many answers have arrived, or until the time is over.
    void wait(size_t answers, int milliseconds = 60000) {
        auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(milliseconds);
        while (receiver.answers.size() < answers && std::chrono::steady_clock::now() < end) {
            Http::poll();
            usleep(1000);
        }
    }
    // Sends a request and waits for its answer.
    HttpAnswer ask(HttpRequest request) {
        receiver.answers.clear();
        Http::send(std::move(request), receiver.then(&Receiver::take), receiver.then(&Receiver::progress));
        wait(1);
        return receiver.answers.empty() ? HttpAnswer{.error = "no answer"} : receiver.answers[0];
    }
};

TEST_F(Web, RequestsCarryFieldsHeadersAndBodies) {
    HttpAnswer get = ask({.url = server.address("/list?a=1"),
                          .query = Value::object({{"name", "李 &"}, {"r", 16777214}}),
                          .headers = {"Authorization: key"}});
    EXPECT_TRUE(get.ok()) << get.error;
    EXPECT_TRUE(get.body.starts_with("GET /list?a=1&name=%E6%9D%8E%20%26&r=16777214 HTTP/1.1")) << get.body;
    EXPECT_NE(get.body.find("\r\nAuthorization: key\r\n"), std::string::npos) << get.body;

    HttpAnswer post = ask({.url = server.address("/report"), .form = Value::object({{"a", "1+1=2"}, {"b", true}})});
    EXPECT_TRUE(post.body.starts_with("POST /report HTTP/1.1")) << post.body;
    EXPECT_TRUE(post.body.ends_with("\r\n\r\na=1%2B1%3D2&b=true")) << post.body;
}

// Files are uploaded as a form of several parts, which a line with a fixed text separates.
TEST_F(Web, FilesAreUploadedAsPartsOfAForm) {
    MultipartBody form;
    form.AddFormField("op", "upload");
    form.AddStreamFile("fileContent", "17", std::string("\0\r\n", 3));
    form.PrepareFormData();
    HttpAnswer upload =
        ask({.url = server.address("/"), .body = form.GetFormData(), .headers = {MultipartBody::Header}});
    EXPECT_TRUE(upload.body.ends_with(form.GetFormData())) << upload.body;
    const std::string separator = "-----------------------------clientupload1", file("\0\r\n", 3);
    EXPECT_EQ(form.GetFormData(),
              separator + "\r\nContent-Disposition: form-data; name=\"op\"\r\n\r\nupload\r\n" + separator +
                  "\r\nContent-Disposition: form-data; name=\"fileContent\"; filename=\"17\"\r\n" +
                  "Content-Type: application/octet-stream\r\n\r\n" + file + "\r\n" + separator + "--");
}

// Each case is a request, the HTTP status of its answer, and a part of the error message.
TEST_F(Web, FailuresSayWhy) {
    struct Case {
        std::string url;
        int status;
        // A part of the message, without the first letter of a word, which can be a capital. Empty if there is no
        // error.
        const char* error;
    };
    for (const Case& c : std::vector<Case>{{server.address("/moved"), 200, ""},
                                           {server.address("/missing"), 404, "404"},
                                           {server.address("/cut"), 200, "remaining"},
                                           {server.address("/away"), 302, "rotocol"},
                                           {server.address("/silent"), 0, "too slow"},
                                           {"http://127.0.0.1:1/", 0, "onnect"},
                                           {"file:///etc/hostname", 0, "rotocol"},
                                           {"no address", 0, "URL"}}) {
        HttpAnswer answer = ask({.url = c.url, .idle = 1000});
        EXPECT_EQ(answer.status, c.status) << c.url;
        EXPECT_EQ(answer.ok(), !*c.error) << c.url;
        EXPECT_NE(answer.error.find(c.error), std::string::npos) << c.url << ": " << answer.error;
    }
}

// With the field `file` the answer is written into a file instead of the memory.
TEST_F(Web, LargeAnswersGoIntoAFile) {
    std::string path = root + "/patch/1.zip";
    HttpAnswer answer = ask({.url = server.address("/large"), .file = path});
    EXPECT_TRUE(answer.ok()) << answer.error;
    EXPECT_TRUE(answer.body.empty());
    EXPECT_EQ(std::filesystem::file_size(path), largeSize);
    EXPECT_EQ(receiver.receivedBytes, largeSize);
    EXPECT_EQ(receiver.totalBytes, largeSize);

    // A failed request leaves no file: an error from the server, and a path below a file instead of a folder.
    EXPECT_FALSE(ask({.url = server.address("/missing"), .file = path + "2"}).ok());
    EXPECT_FALSE(ask({.url = server.address("/"), .file = path + "/x"}).ok());
    EXPECT_EQ(listFolder(root + "/patch"), std::vector<std::string>{"1.zip"});
}

// Sends many requests, cancels one of them, and releases the owner of another one. Neither of these two gets an answer.
TEST_F(Web, RequestsEndWithTheirOwner) {
    constexpr size_t count = 20;
    for (size_t i = 0; i < count; ++i) Http::send({server.address("/x")}, receiver.then(&Receiver::take));

    auto released = make<Receiver>();
    Receiver* stillInMemory = released.get();  // until buryDead()
    Http::send({server.address("/x")}, released->then(&Receiver::take));
    released.reset();
    Http::cancel(Http::send({server.address("/x")}, receiver.then(&Receiver::take)));
    Http::send({server.address("/x")});  // nobody wants the answer

    wait(count);
    wait(count + 1, 100);  // gives a superfluous answer the time to arrive
    EXPECT_EQ(receiver.answers.size(), count);
    EXPECT_TRUE(stillInMemory->answers.empty());
    buryDead();
}

}  // namespace

#include "platform/Http.h"
#include "base/owner.h"
#include "folders.h"
#include "platform/MultipartBody.h"
#include "WebServer.h"

#include <chrono>
#include <filesystem>

namespace {

struct Asker : Owner {
    std::vector<HttpAnswer> answers;
    size_t came = 0, total = 0;
    void take(const HttpAnswer& answer) { answers.push_back(answer); }
    void progress(size_t bytes, size_t of) {
        came = bytes;
        total = of;
    }
};

std::string answerTo(const std::string& request) {
    if (request.starts_with("GET /silent")) return "";
    if (request.starts_with("GET /missing")) return WebServer::reply("none", "404 Not Found");
    if (request.starts_with("GET /moved")) return "HTTP/1.1 302 Found\r\nLocation: /here\r\nContent-Length: 0\r\n\r\n";
    if (request.starts_with("GET /away"))
        return "HTTP/1.1 302 Found\r\nLocation: file:///etc/hostname\r\nContent-Length: 0\r\n\r\n";
    if (request.starts_with("GET /cut")) return "HTTP/1.1 200 OK\r\nContent-Length: 9\r\nConnection: close\r\n\r\nhalf";
    if (request.starts_with("GET /large")) return WebServer::reply(std::string(30 << 20, 'x'));
    return WebServer::reply(request);
}

struct Web : OwnFolders {
    WebServer server{answerTo};
    Asker asker;

    // Polls like frames do until there are so many answers.
    void wait(size_t answers, int milliseconds = 60000) {
        auto until = std::chrono::steady_clock::now() + std::chrono::milliseconds(milliseconds);
        while (asker.answers.size() < answers && std::chrono::steady_clock::now() < until) {
            Http::poll();
            usleep(1000);
        }
    }
    HttpAnswer ask(HttpRequest request) {
        asker.answers.clear();
        Http::send(std::move(request), asker.then(&Asker::take), asker.then(&Asker::progress));
        wait(1);
        return asker.answers.empty() ? HttpAnswer{.error = "nothing came"} : asker.answers[0];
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

    MultipartBody form;
    form.AddFormField("op", "upload");
    form.AddStreamFile("fileContent", "17", std::string("\0\r\n", 3));
    form.PrepareFormData();
    HttpAnswer upload =
        ask({.url = server.address("/"), .body = form.GetFormData(), .headers = {MultipartBody::Header}});
    EXPECT_TRUE(upload.body.ends_with(form.GetFormData())) << upload.body;
    const std::string line = "-----------------------------clientupload1";
    EXPECT_EQ(form.GetFormData(), line + "\r\nContent-Disposition: form-data; name=\"op\"\r\n\r\nupload\r\n" + line +
                                      "\r\nContent-Disposition: form-data; name=\"fileContent\"; filename=\"17\"\r\n" +
                                      "Content-Type: application/octet-stream\r\n\r\n" + std::string("\0\r\n\r\n", 5) +
                                      line + "--");
}

TEST_F(Web, FailuresSayWhy) {
    struct Case {
        std::string url;
        int status;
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

TEST_F(Web, LargeAnswersGoIntoAFile) {
    std::string path = root + "/patch/1.zip";
    HttpAnswer answer = ask({.url = server.address("/large"), .file = path});
    EXPECT_TRUE(answer.ok()) << answer.error;
    EXPECT_TRUE(answer.body.empty());
    EXPECT_EQ(std::filesystem::file_size(path), 30u << 20);
    EXPECT_EQ(asker.came, 30u << 20);
    EXPECT_EQ(asker.total, 30u << 20);

    EXPECT_FALSE(ask({.url = server.address("/missing"), .file = path + "2"}).ok());
    EXPECT_FALSE(ask({.url = server.address("/"), .file = path + "/x"}).ok());
    EXPECT_EQ(listFolder(root + "/patch"), std::vector<std::string>{"1.zip"});
}

TEST_F(Web, RequestsEndWithTheirOwner) {
    auto gone = make<Asker>();
    Asker* seen = gone.get();
    for (int i = 0; i < 20; ++i) Http::send({server.address("/x")}, asker.then(&Asker::take));
    Http::send({server.address("/x")}, gone->then(&Asker::take));
    gone.reset();
    Http::cancel(Http::send({server.address("/x")}, asker.then(&Asker::take)));
    Http::send({server.address("/x")});
    wait(20);
    wait(21, 100);
    EXPECT_EQ(asker.answers.size(), 20u);
    EXPECT_TRUE(seen->answers.empty());
    buryDead();
}

}  // namespace

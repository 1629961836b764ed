#include "platform/Http.h"

#include "base/lists.h"
#include "base/report.h"

#include <curl/curl.h>

#include <cstdio>
#include <filesystem>
#include <memory>

namespace fs = std::filesystem;

namespace {

constexpr size_t mostInMemory = size_t{64} << 20;

struct Transfer {
    Transfer(int id, HttpRequest request, const Callback& answered, const Callback& progress);
    ~Transfer();
    Transfer(const Transfer&) = delete;
    Transfer& operator=(const Transfer&) = delete;

    void setLimits();
    void setBody();
    void openFile();
    void finish(CURLcode result);
    std::string beside() const { return request.file + ".new"; }
    size_t total() const;
    template <class T> void set(CURLoption option, T value) { curl_easy_setopt(handle, option, value); }

    int id;
    HttpRequest request;
    Callback answered, progress;
    bool awaited;
    CURL* handle = curl_easy_init();
    curl_slist* headers = nullptr;
    std::FILE* file = nullptr;
    char cause[CURL_ERROR_SIZE] = "";
    HttpAnswer answer;
    size_t came = 0, told = 0;
    bool finished = false;
};

struct Client {
    Client() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        multi = curl_multi_init();
        curl_multi_setopt(multi, CURLMOPT_MAX_TOTAL_CONNECTIONS, 6L);  // more overrun a small server
    }
    ~Client() {
        transfers.clear();
        curl_multi_cleanup(multi);
        curl_global_cleanup();
    }

    CURLM* multi;
    std::vector<std::unique_ptr<Transfer>> transfers;
    int lastId = 0;
};

Client& client() {
    static Client client;
    return client;
}

size_t take(const char* bytes, size_t, size_t size, void* to) {
    auto& transfer = *static_cast<Transfer*>(to);
    if (!transfer.request.file.empty()) {
        if (!transfer.file || std::fwrite(bytes, 1, size, transfer.file) != size) return 0;
    } else {
        if (transfer.came + size > mostInMemory) return 0;
        if (!transfer.came) transfer.answer.body.reserve(std::min(transfer.total(), mostInMemory));
        transfer.answer.body.append(bytes, size);
    }
    transfer.came += size;
    return size;
}

Transfer::Transfer(int id, HttpRequest wanted, const Callback& answered, const Callback& progress)
    : id(id), request(std::move(wanted)), answered(answered), progress(progress), awaited(!(answered == Callback())) {
    if (request.query.size()) {
        request.url += request.url.find('?') == std::string::npos ? '?' : '&';
        request.url += urlFields(request.query);
    }
    set(CURLOPT_URL, request.url.c_str());
    set(CURLOPT_WRITEFUNCTION, take);
    set(CURLOPT_WRITEDATA, this);
    set(CURLOPT_PRIVATE, this);
    set(CURLOPT_ERRORBUFFER, cause);
    setLimits();
    if (request.form.size()) request.body = urlFields(request.form);
    if (!request.body.empty()) setBody();
    for (const std::string& header : request.headers) headers = curl_slist_append(headers, header.c_str());
    set(CURLOPT_HTTPHEADER, headers);
    if (!request.file.empty()) openFile();
    curl_multi_add_handle(client().multi, handle);
}

Transfer::~Transfer() {
    curl_multi_remove_handle(client().multi, handle);
    curl_easy_cleanup(handle);
    curl_slist_free_all(headers);
    if (file) {
        std::fclose(file);
        std::remove(beside().c_str());
    }
}

void Transfer::setLimits() {
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, 5L);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L);  // else cancelling waits until the server's name has been looked up
    set(CURLOPT_CONNECTTIMEOUT_MS, static_cast<long>(request.idle));
    set(CURLOPT_LOW_SPEED_LIMIT, 1L);
    set(CURLOPT_LOW_SPEED_TIME, (request.idle + 999L) / 1000);
    if (request.file.empty()) set(CURLOPT_TIMEOUT_MS, static_cast<long>(request.longest));
}

void Transfer::setBody() {
    set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
    set(CURLOPT_POSTFIELDS, request.body.c_str());
    headers = curl_slist_append(headers, "Expect:");  // else a second passes before a large body is sent
}

void Transfer::openFile() {
    std::error_code error;
    fs::create_directories(fs::path(request.file).parent_path(), error);
    file = std::fopen(beside().c_str(), "wb");
}

void Transfer::finish(CURLcode result) {
    finished = true;
    long status = 0;
    curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
    answer.status = static_cast<int>(status);
    if (result) answer.error = *cause ? cause : curl_easy_strerror(result);
    else if (status < 200 || status > 299) answer.error = "status " + std::to_string(status);
    else if (file && (std::fclose(std::exchange(file, nullptr)) || std::rename(beside().c_str(), request.file.c_str())))
        answer.error = "couldn't write " + request.file;
}

size_t Transfer::total() const {
    curl_off_t length = 0;
    curl_easy_getinfo(handle, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
    return length > 0 ? static_cast<size_t>(length) : 0;
}

void receive() {
    int count = 0;
    curl_multi_perform(client().multi, &count);
    while (CURLMsg* message = curl_multi_info_read(client().multi, &count)) {
        Transfer* transfer = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
        transfer->finish(message->data.result);
    }
}

// By index, because whoever is told may send and cancel.
void tellProgress() {
    for (size_t i = 0; i < client().transfers.size(); ++i) {
        Transfer& transfer = *client().transfers[i];
        if (transfer.told == transfer.came) continue;
        transfer.told = transfer.came;
        guarded("http", [progress = transfer.progress, came = transfer.came, total = transfer.total()] {
            progress(came, total);
        });
    }
}

std::unique_ptr<Transfer> takeFinished() {
    auto& all = client().transfers;
    auto at = std::ranges::find_if(all, [](const auto& transfer) { return transfer->finished; });
    if (at == all.end()) return {};
    std::unique_ptr<Transfer> transfer = std::move(*at);
    all.erase(at);
    return transfer;
}

}  // namespace

int Http::send(HttpRequest request, const Callback& answered, const Callback& progress) {
    int id = ++client().lastId;
    client().transfers.push_back(std::make_unique<Transfer>(id, std::move(request), answered, progress));
    return id;
}

void Http::cancel(int request) {
    drop(client().transfers, [&](const auto& transfer) { return transfer->id == request; });
}

void Http::poll() {
    if (client().transfers.empty()) return;
    drop(client().transfers, [](const auto& transfer) { return transfer->awaited && !transfer->answered.alive(); });
    receive();
    tellProgress();
    while (auto transfer = takeFinished()) guarded("http", [&] { transfer->answered(transfer->answer); });
}

std::string urlFields(const Value& fields) {
    std::string text;
    for (const Value::Field& field : fields.fields()) {
        if (!text.empty()) text += '&';
        text += urlEncode(field.name()) + '=' + urlEncode(field.value.s());
    }
    return text;
}

std::string urlEncode(std::string_view text) {
    std::string encoded;
    for (unsigned char c : text) {
        if (std::isalnum(c) || c == '-' || c == '.' || c == '_' || c == '~') encoded += static_cast<char>(c);
        else encoded.append({'%', "0123456789ABCDEF"[c >> 4], "0123456789ABCDEF"[c & 15]});
    }
    return encoded;
}

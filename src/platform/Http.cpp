#include "platform/Http.h"

#include "base/lists.h"
#include "base/report.h"

#include <curl/curl.h>

#include <cstdio>
#include <filesystem>
#include <memory>

namespace fs = std::filesystem;

namespace {

constexpr size_t largestBody = size_t{64} << 20;  // for answers that aren't written into a file

// A request that is under way, and its answer.
struct Transfer {
    Transfer(int id, HttpRequest request, const Callback& answered, const Callback& progress);
    ~Transfer();
    Transfer(const Transfer&) = delete;
    Transfer& operator=(const Transfer&) = delete;

    void setLimits();
    void setBody();
    void openFile();
    bool addToBody(const char* bytes, size_t size);
    bool addToFile(const char* bytes, size_t size);
    void finish(CURLcode result);
    bool moveFile();
    // The answer is written here first, so that an incomplete download never replaces an existing file.
    std::string temporaryFile() const { return request.file + ".new"; }
    size_t total() const;  // the size of the answer, 0 if the server hasn't told it
    template <class T> void set(CURLoption option, T value) { curl_easy_setopt(handle, option, value); }

    int id;
    HttpRequest request;
    Callback answered, progress;
    bool hasCallback;  // whether `answered` was given; such a request is cancelled when the callback's owner ends
    CURL* handle = curl_easy_init();
    curl_slist* headers = nullptr;
    std::FILE* file = nullptr;
    char cause[CURL_ERROR_SIZE] = "";  // the library's error message
    HttpAnswer answer;
    size_t received = 0, reported = 0;  // bytes that have arrived, and those that `progress` was told of
    bool finished = false;
};

// The library and all requests that are under way.
struct Client {
    Client() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        multi = curl_multi_init();
        curl_multi_setopt(multi, CURLMOPT_MAX_TOTAL_CONNECTIONS, 6L);  // more would be too much for a small server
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

// The library calls this for each part of an answer. Any result other than the size makes the request fail.
size_t receivePart(const char* bytes, size_t, size_t size, void* to) {
    constexpr size_t failed = 0;
    auto& transfer = *static_cast<Transfer*>(to);
    bool isStored = transfer.request.file.empty() ? transfer.addToBody(bytes, size) : transfer.addToFile(bytes, size);
    if (!isStored) return failed;
    transfer.received += size;
    return size;
}

// Returns false if the answer is too long.
bool Transfer::addToBody(const char* bytes, size_t size) {
    if (received + size > largestBody) return false;
    bool isFirstPart = received == 0;
    if (isFirstPart) answer.body.reserve(std::min(total(), largestBody));
    answer.body.append(bytes, size);
    return true;
}

// Returns false if the file can't be written.
bool Transfer::addToFile(const char* bytes, size_t size) { return file && std::fwrite(bytes, 1, size, file) == size; }

Transfer::Transfer(int id, HttpRequest wanted, const Callback& answered, const Callback& progress)
    : id(id),
      request(std::move(wanted)),
      answered(answered),
      progress(progress),
      hasCallback(!(answered == Callback())) {
    if (request.query.size()) {
        bool hasQuery = request.url.find('?') != std::string::npos;
        request.url += hasQuery ? '&' : '?';
        request.url += urlFields(request.query);
    }
    set(CURLOPT_URL, request.url.c_str());
    set(CURLOPT_WRITEFUNCTION, receivePart);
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
    bool isIncomplete = file != nullptr;  // finish() has closed a complete file
    if (isIncomplete) {
        std::fclose(file);
        std::remove(temporaryFile().c_str());
    }
}

void Transfer::setLimits() {
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, 5L);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L);  // otherwise cancelling would wait until the server's name has been looked up
    set(CURLOPT_CONNECTTIMEOUT_MS, static_cast<long>(request.idle));
    set(CURLOPT_LOW_SPEED_LIMIT, 1L);                           // bytes per second
    set(CURLOPT_LOW_SPEED_TIME, (request.idle + 999L) / 1000);  // in seconds, rounded up
    if (request.file.empty()) set(CURLOPT_TIMEOUT_MS, static_cast<long>(request.longest));
}

void Transfer::setBody() {
    set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
    set(CURLOPT_POSTFIELDS, request.body.c_str());
    headers = curl_slist_append(headers, "Expect:");  // otherwise the library waits for a second before a large body
}

void Transfer::openFile() {
    std::error_code error;
    fs::create_directories(fs::path(request.file).parent_path(), error);
    file = std::fopen(temporaryFile().c_str(), "wb");
}

// Fills in the status and the error of the answer. `result` is 0 if the library has received a whole answer.
void Transfer::finish(CURLcode result) {
    finished = true;
    long status = 0;
    curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
    answer.status = static_cast<int>(status);
    bool isSuccess = status >= 200 && status <= 299;
    bool hasMessage = cause[0] != '\0';
    if (result) answer.error = hasMessage ? cause : curl_easy_strerror(result);
    else if (!isSuccess) answer.error = "status " + std::to_string(status);
    else if (file && !moveFile()) answer.error = "couldn't write " + request.file;
}

// Closes the temporary file and gives it its final name.
bool Transfer::moveFile() {
    bool isWritten = std::fclose(std::exchange(file, nullptr)) == 0;
    return isWritten && std::rename(temporaryFile().c_str(), request.file.c_str()) == 0;
}

size_t Transfer::total() const {
    curl_off_t length = 0;
    curl_easy_getinfo(handle, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
    return length > 0 ? static_cast<size_t>(length) : 0;
}

// Lets the library send and receive, and finishes the requests that are complete.
void receive() {
    int count = 0;
    curl_multi_perform(client().multi, &count);
    while (CURLMsg* message = curl_multi_info_read(client().multi, &count)) {
        Transfer* transfer = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
        transfer->finish(message->data.result);
    }
}

// The loop uses an index, and the lambda copies its values, because a callback may send or cancel requests.
void tellProgress() {
    for (size_t i = 0; i < client().transfers.size(); ++i) {
        Transfer& transfer = *client().transfers[i];
        if (transfer.reported == transfer.received) continue;
        transfer.reported = transfer.received;
        guarded("http", [progress = transfer.progress, received = transfer.received, total = transfer.total()] {
            progress(received, total);
        });
    }
}

// Takes a finished request out of the list. Null if there is none.
std::unique_ptr<Transfer> takeFinished() {
    auto& transfers = client().transfers;
    auto position = std::ranges::find_if(transfers, [](const auto& transfer) { return transfer->finished; });
    if (position == transfers.end()) return {};
    std::unique_ptr<Transfer> transfer = std::move(*position);
    transfers.erase(position);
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
    auto isCancelled = [](const auto& transfer) { return transfer->hasCallback && !transfer->answered.alive(); };
    drop(client().transfers, isCancelled);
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
    constexpr std::string_view digits = "0123456789ABCDEF";
    for (unsigned char c : text) {
        bool isPlain = std::isalnum(c) || c == '-' || c == '.' || c == '_' || c == '~';
        if (isPlain) encoded += static_cast<char>(c);
        else encoded.append({'%', digits[c >> 4], digits[c & 15]});
    }
    return encoded;
}

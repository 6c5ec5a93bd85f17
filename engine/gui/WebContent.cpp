#include "engine/gui/WebContent.h"

#include "engine/core/Errors.h"
#include "engine/core/ThreadPool.h"
#include "engine/runtime/AsyncOperation.h"
#include "engine/runtime/Files.h"
#include "engine/web/WebRequest.h"

namespace Engine {

namespace {

constexpr double Timeout = 30;  // Seconds in which nothing comes.

struct Running {
    WebContent content;
    std::function<void(WebContent&)> done;
    std::optional<WebRequest> request;  // Goes first: it writes into the content.
};

void ReadFile(const std::shared_ptr<Running>& running) {
    const AsyncSource<WebContent> source;
    ThreadPool::Run([source, content = running->content]() mutable {
        std::string path = content.address.substr(std::string_view("file:").size());
        if (path.starts_with("//"))
            path.erase(0, 2);
        std::error_code fault;
        const auto size = std::filesystem::file_size(path, fault);
        try {
            if (!fault && size <= WebContent::Largest) {
                content.bytes = Files::Read(path);
                content.complete = true;
            }
        } catch (const IoError& error) {
            Log::Exception("WebContent", error);
        }
        source.Finish(std::move(content));
    });
    source.Operation().Then([waiting = std::weak_ptr(running)](const WebContent& content) {
        if (const auto still = waiting.lock()) {
            still->content = content;
            still->done(still->content);
        }
    });
}

void AskServer(const std::shared_ptr<Running>& running) {
    WebContent* content = &running->content;
    WebRequest& request = running->request.emplace(WebMethod::Get, content->address);
    request.SetHeader("Accept-Encoding", "gzip");
    request.SetTimeout(Timeout);
    request.OnData([content](std::string_view part) {
        content->bytes += part;
        return content->bytes.size() <= WebContent::Largest;
    });
    request.Send().Then([waiting = std::weak_ptr(running)](bool complete) {
        const auto still = waiting.lock();
        if (!still)
            return;
        still->content.complete = complete;
        still->content.address = still->request->Address();
        still->content.type = still->request->Header("Content-Type").value_or("");
        still->done(still->content);
    });
}

}  // namespace

std::shared_ptr<void> WebContent::Load(const std::string& address,
                                       std::function<void(WebContent&)> done) {
    auto running = std::make_shared<Running>();
    running->content.address = address;
    running->done = std::move(done);
    if (address.starts_with("file:"))
        ReadFile(running);
    else
        AskServer(running);
    return running;
}

}  // namespace Engine

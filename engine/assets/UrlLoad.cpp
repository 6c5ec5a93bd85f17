/*
 * Turns an address into bytes by handing it to the opener whose prefix it begins with, and keeps
 * the answer in one shared Content. Open does this on the thread pool and delivers through an
 * async operation, while OpenAndWait blocks until the opener has answered. Failed reads travel as
 * text in the Content, not as exceptions. The openers for plain files and zip entries are
 * registered here during static initialization.
 */
#include "engine/assets/UrlLoad.h"

#include <fmt/format.h>

#include <future>
#include <map>

#include "engine/assets/ZipArchive.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/core/ThreadPool.h"
#include "engine/runtime/Files.h"

namespace Engine {

namespace {

// Built at the first call, so registration works in whatever order static objects start.
std::map<std::string, UrlLoad::Opener>& Schemes() {
    static auto& schemes = *new std::map<std::string, UrlLoad::Opener>;  // Static objects use it.
    return schemes;
}

/// The file behind "file:///folder/name", whatever blanks and percent signs are in it.
std::string PathIn(std::string_view address) {
    address.remove_prefix(std::string_view("file:").size());
    if (address.starts_with("//"))
        address.remove_prefix(2);
    std::string path(address);
    for (size_t at = 0; (at = path.find("%2B", at)) != path.npos; ++at)
        path.replace(at, 3, "+");
    return path;
}

std::string ReadEntry(const std::string& address) {
    const size_t mark = address.find("!/");
    if (mark == address.npos)
        throw IoError("expected jar:file:ARCHIVE!/ENTRY");
    const std::string entry = address.substr(mark + 2);
    // Cuts "jar:" but keeps "file:", which PathIn removes: "jar:file:/a.zip!/x" opens "/a.zip" and
    // reads "x".
    const ZipArchive archive(std::filesystem::path(PathIn(address.substr(4, mark - 4))));
    auto bytes = archive.Read(entry);
    if (!bytes)
        throw IoError(fmt::format("no entry \"{}\" in the archive", entry));
    return std::move(*bytes);
}

/// An opener that reads inside the call.
template <class Read>
UrlLoad::Opener Local(Read read) {
    return [read](const std::string& address, const UrlLoad::Done& done) {
        std::string bytes;
        try {
            bytes = read(address);
        } catch (const std::exception& fault) {
            done(fault.what(), "");
            return;
        }
        // Outside the try, so that a fault thrown by `done` isn't taken for a failed read and
        // answered a second time.
        done("", std::move(bytes));
    };
}

const bool registered =
    UrlLoad::RegisterScheme(
        "file:", Local([](const std::string& address) { return Files::Read(PathIn(address)); })) &&
    UrlLoad::RegisterScheme("jar:file:", Local(ReadEntry));

}  // namespace

// A prefix registered again gets the later opener. The result is true so that calls can be chained
// with && in a static's initializer.
bool UrlLoad::RegisterScheme(std::string prefix, Opener open) {
    Schemes()[std::move(prefix)] = std::move(open);
    return true;
}

void UrlLoad::Fetch(const std::string& address, std::function<void(Shared)> done) {
    const auto finish = [address, done](std::string error, std::string bytes) {
        done(std::make_shared<Content>(
            Content{address, std::move(error), std::move(bytes), nullptr}));
    };
    // The map is sorted and the first match wins: a prefix "a:" would also take the addresses
    // meant for "a:b:".
    for (const auto& [prefix, open] : Schemes()) {
        if (address.starts_with(prefix)) {
            open(address, finish);
            return;
        }
    }
    finish("unknown kind of address", "");
}

UrlLoad UrlLoad::Open(const std::string& address) {
    const bool local = address.starts_with("file:") || address.starts_with("jar:");
    const AsyncSource<Shared> source(local ? AsyncKind::Local : AsyncKind::Remote);
    ThreadPool::Run([source, address] {
        Fetch(address, [source](Shared content) { source.Finish(std::move(content)); });
    });
    UrlLoad load;
    load.operation_ = source.Operation();
    return load;
}

UrlLoad UrlLoad::OpenAndWait(const std::string& address) {
    // Shared, because an opener may keep the callback and answer from another thread.
    const auto answer = std::make_shared<std::promise<Shared>>();
    Fetch(address, [answer](Shared content) { answer->set_value(std::move(content)); });
    UrlLoad load;
    load.waited_ = answer->get_future().get();
    return load;
}

const UrlLoad::Content& UrlLoad::Answer() const {
    // Stands in while there is no content, so an empty Error() means success only once IsDone() is
    // true.
    static const Content none;
    const Shared& content = waited_ ? waited_ : operation_.Result();
    return content ? *content : none;
}

std::string UrlLoad::Text() const {
    return Engine::Text::Decode(Bytes());
}

// The bundle is kept in the shared Content, so copies of a load get the same one. A failure isn't
// kept: each further call tries again and logs again.
Ref<AssetBundle> UrlLoad::Bundle() const {
    const Shared& content = waited_ ? waited_ : operation_.Result();
    if (!content || !content->error.empty())
        return nullptr;
    try {
        if (!content->bundle)
            content->bundle = Make<AssetBundle>(
                content->address.substr(content->address.rfind('/') + 1), content->bytes);
    } catch (const std::exception& fault) {
        Log::Error(fmt::format("{}: {}", content->address, fault.what()));
    }
    return content->bundle;
}

}  // namespace Engine

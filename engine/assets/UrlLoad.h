#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/assets/AssetBundle.h"
#include "engine/runtime/AsyncOperation.h"

namespace Engine {

/// The content behind an address. "file://PATH" is taken literally but for "%2B", which is a plus
/// sign; "jar:file:ARCHIVE!/ENTRY" is an entry of a zip archive. Copies stand for the same load.
class UrlLoad {
public:
    /// Done in a later frame. Main thread.
    static UrlLoad Open(const std::string& address);
    /// Done when it returns. Any thread.
    static UrlLoad OpenAndWait(const std::string& address);

    bool IsDone() const { return waited_ || operation_.IsDone(); }
    /// Empty when all went well.
    const std::string& Error() const { return Answer().error; }
    const std::string& Bytes() const { return Answer().bytes; }
    /// As UTF-8 without a byte-order mark.
    std::string Text() const;
    /// Null, with an error line, when the content is no bundle. Main thread.
    Ref<AssetBundle> Bundle() const;

    auto operator co_await() const { return operation_.operator co_await(); }

    /// Makes addresses that begin with `prefix` ("https:") known. `open` calls `done` once, inside
    /// the call or from any thread but the main one; an error text means that there are no bytes.
    /// Call it from a static object.
    using Done = std::function<void(std::string error, std::string bytes)>;
    using Opener = std::function<void(const std::string& address, Done done)>;
    static bool RegisterScheme(std::string prefix, Opener open);

private:
    struct Content {
        std::string address;
        std::string error;
        std::string bytes;
        Ref<AssetBundle> bundle;
    };
    using Shared = std::shared_ptr<Content>;

    static void Fetch(const std::string& address, std::function<void(Shared)> done);
    const Content& Answer() const;

    AsyncOperation<Shared> operation_;
    Shared waited_;
};

}  // namespace Engine

#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include "foundation/Utils.h"
#include "resources/net/DownloadFile.h"

/// Texts of a server that the program reads, such as lists in JSON. A server may send anything: a
/// hotel's login page comes with status 200 and an entity tag. So a new text takes the place of the
/// kept one only when its reader understands it:
///
///     LoadDocument(url, path, ParseNews, [](DownloadStatus, std::optional<News> news) {
///         if (news)
///             Show(*news);
///     });
///
/// A reader takes the text and answers what it made of it, or throws. It runs on another thread.
namespace Corvane::Network {

/// Asks for the document unless the one in `path` is still good. `complete` hears of it in a later
/// frame. What came and was read is handed over even when it couldn't be written; otherwise there
/// is none, and the file is as it was. `parameters` say how the server learns which copy is there;
/// their check is the reader. Any thread.
template <class Reader, class Complete>
void LoadDocument(const std::string& url, const std::string& path, Reader read, Complete complete,
                  DownloadFile::Params parameters) {
    using Document = std::invoke_result_t<Reader, const std::string&>;
    const auto document = std::make_shared<std::optional<Document>>();
    parameters.Check = [=](const std::string& file) {
        document->emplace(read(Utils::ReadAllText(file)));
    };
    DownloadFile::Load(url, path, std::move(parameters),
                       [=](DownloadFile::DownloadStatus status) mutable {
                           complete(status, std::move(*document));
                       });
}

/// The same by its entity tag.
template <class Reader, class Complete>
void LoadDocument(const std::string& url, const std::string& path, Reader read, Complete complete) {
    DownloadFile::Params parameters;
    parameters.EtagCheck = true;
    LoadDocument(url, path, std::move(read), std::move(complete), std::move(parameters));
}

/// The kept document, or one that comes with the program. None when there is no file or its reader
/// can't use it. Any thread; the reader runs in this call.
template <class Reader>
auto ReadDocument(const std::string& path, Reader read)
    -> std::optional<std::invoke_result_t<Reader, const std::string&>> {
    const std::optional<std::string> text = Utils::ReadAllTextSafe(path);
    if (!text)
        return std::nullopt;
    try {
        return read(*text);
    } catch (const std::exception& exception) {
        DownloadFile::Forget(path, exception);
        return std::nullopt;
    }
}

/// A name that a server gave, such as a picture's id, as the name of one file. What could lead out
/// of the folder, hide the file or meet one of the program's own ("tags", "folders", "….etag",
/// "…_tmp") is written as %XX.
std::string SafeFileName(std::string_view name);

}  // namespace Corvane::Network

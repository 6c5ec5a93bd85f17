/*
 * Fetches lists of tags, folders and pictures, the description of each picture, and the image
 * files, and remembers the lists and descriptions for the run. A request first looks at what is
 * known, then joins callers that wait for the same thing, and only then loads. Lists ask the
 * server first and fall back to files; descriptions and images look for a file first. Images asked
 * for by identifier need the description, so `RequestMediaData` must have answered before.
 * Callbacks may run within the call itself when the result is at hand, otherwise later.
 */
#include "services/online/GalleryProvider.h"

#include <fmt/format.h>

#include <sstream>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "foundation/Utils.h"
#include "foundation/device/Paths.h"
#include "foundation/texts/JsonMembers.h"
#include "foundation/threads/Dispatcher.h"
#include "resources/net/CachedFile.h"
#include "resources/net/Document.h"
#include "resources/net/UriHelper.h"

namespace Corvane::Service::Gallery {

using Network::SafeFileName;
using Network::DownloadFile::DownloadStatus;
using UriHelper::UrlEncoded;

namespace {

const std::string Folder = "Gallery/";

/// Empty: there is no server.
std::string Address(const char* setting, const std::string& path) {
    const std::string server = Paths::ServiceURL(setting);
    return server.empty() ? "" : server + path;
}

std::string newServerUrl(const std::string& path) {
    return Address("GalleryServerURL", "/-/" + path);
}

std::string cdnUrl(const std::string& imageId, const std::string& attachmentId) {
    // Encoding turns the slash in "planets/mars" into "%2F", so that an identifier stays one part
    // of the path.
    return Address("ContentHostURL",
                   "/corvane-gallery-v2/" + UrlEncoded(imageId) + "/" + UrlEncoded(attachmentId));
}

/// Where the client writes.
std::string KeptFile(const std::string& name) {
    return Engine::Application::TemporaryCachePath() / (Folder + name);
}

/// What was kept, else what comes with the program. A kept one that can't be read goes, or it would
/// be in the way for ever.
template <class Reader>
auto ReadKept(const std::string& name, Reader read) {
    auto document = Network::ReadDocument(KeptFile(name), read);
    if (document)
        return document;
    Utils::DeleteFileSafe(KeptFile(name));
    const auto packaged = Network::PackagedFile(Folder + name);
    // `document` is empty here and serves as the answer "none".
    return packaged ? Network::ReadDocument(*packaged, read) : document;
}

// --- Readers of lists: {"rows": [{"id": …, "key": …, "value": …}, …]} ---

Json ParseRows(const std::string& text) {
    Json document = Engine::ParseJson(text);
    const Json* rows = MemberOf(document, "rows");
    if (!rows || !rows->is_array())
        throw Engine::FormatError("expected an object with a list of rows");
    return *rows;
}

/// "folder_2_planets/mars" → "planets/mars"
std::string FolderPath(const Json& row) {
    constexpr std::string_view Prefix = "folder_2_";
    const std::string id = TextOrEmpty(row, "id");
    return id.starts_with(Prefix) ? id.substr(Prefix.size()) : id;
}

GalleryProvider::Tags ParseTagsJSON(const std::string& text) {
    GalleryProvider::Tags tags;
    for (const Json& row : ParseRows(text))
        if (const auto tag = TextOf(row, "key"))
            tags[*tag] = UrlEncoded(FolderPath(row));
    return tags;
}

GalleryProvider::Folders ParseFoldersJSON(const std::string& text) {
    GalleryProvider::Folders folders;
    for (const Json& row : ParseRows(text)) {
        const std::string path = FolderPath(row);
        // The row "folder_2_planets/mars" gets the id "planets%2Fmars" and the components
        // "planets" and "mars". The components are split from the plain path, because the encoded
        // one has no slash left.
        GalleryFolderData folder{
            UrlEncoded(path), {}, TextOrEmpty(row, "key"), TextOrEmpty(row, "value")};
        std::istringstream components(path);
        for (std::string component; std::getline(components, component, '/');)
            folder.pathComponents.push_back(component);
        folders.push_back(std::move(folder));
    }
    return folders;
}

GalleryProvider::MediaIds ParseFolderJSON(const std::string& text) {
    GalleryProvider::MediaIds ids;
    for (const Json& row : ParseRows(text))
        if (const auto id = TextOf(row, "id"))
            ids.push_back(*id);
    return ids;
}

GalleryProvider::Media ParseMediaJSON(const std::string& text) {
    constexpr size_t Longest = 64 << 10;  // Bytes, with the texts in all languages
    // Checked before parsing, so that an oversized text costs no work. 64 << 10 is 65536 bytes; a
    // text of exactly that size still passes.
    if (text.size() > Longest)
        throw Engine::FormatError("a picture says more than anybody could read");
    return std::make_shared<MediaItem>(MediaItem::FromDocument(Engine::ParseJson(text)));
}

template <class Known>
auto Find(const Known& known, const std::string& id) {
    // What isn't known comes back as an empty list or a null picture. The result is a copy, so
    // later changes to the map don't touch it.
    const auto found = known.find(id);
    return found == known.end() ? typename Known::mapped_type() : found->second;
}

/// A document of the server, in a later frame; none without one.
template <class Reader, class Complete>
void Load(const std::string& address, const std::string& file, Reader read, Complete complete) {
    if (address.empty())
        Dispatcher::Add([=] { complete(DownloadStatus::LoadingError, {}); });
    else
        Network::LoadDocument(address, KeptFile(file), read, complete);
}

}  // namespace

GalleryProvider& GalleryProvider::Instance() {
    return Engine::Application::Shared<GalleryProvider>();
}

// --- Lists ---

void GalleryProvider::RequestGalleryTags(Callback<Tags> callback) {
    RequestList(galleryTags_, "tags", newServerUrl("tags/"), ParseTagsJSON, std::move(callback));
}

void GalleryProvider::RequestGalleryFolders(Callback<Folders> callback) {
    RequestList(galleryFolders_, "folders", newServerUrl("folders"), ParseFoldersJSON,
                std::move(callback));
}

void GalleryProvider::RequestGalleryFolderMedia(const std::string& folderId,
                                                Callback<MediaIds> callback) {
    // The identifier must be encoded already, as it goes into the address as it is. The list is
    // filed under its safe file name, and `getFolderMedia` has to look under the same one.
    RequestList(galleryFolderMedia_, SafeFileName(folderId), newServerUrl("folders/" + folderId),
                ParseFolderJSON, std::move(callback));
}

template <class List, class Reader>
void GalleryProvider::RequestList(Lists<List>& lists, const std::string& file,
                                  const std::string& address, Reader read,
                                  Callback<List> callback) {
    // Only a list with something in it is final. An empty one is asked for again, since the server
    // may have entries by then.
    if (const auto known = lists.known.find(file);
        known != lists.known.end() && !known->second.empty()) {
        callback(known->second);
        return;
    }
    // The first caller for a file goes on to load it; those who come meanwhile only wait for its
    // answer.
    if (!lists.requests.Join(file, std::move(callback)))
        return;
    // `lists` is a member of this provider and is captured by reference, so the provider has to
    // outlive the request. `file` and `read` are copies.
    Load(address, file, read, [=, &lists](DownloadStatus, std::optional<List> list) {
        if (!list)
            list = ReadKept(file, read);
        if (!list) {
            // Nothing goes into `known`, so a later call starts a new request.
            lists.requests.GiveUp(file);
            return;
        }
        // Stored before the answer goes out, so a callback that asks for the same list again gets
        // it at once.
        lists.known[file] = *list;
        lists.requests.Answer(file, *list);
    });
}

// --- Pictures ---

void GalleryProvider::RequestMediaData(const std::string& mediaId, const Media& mediaItem,
                                       Callback<Media> callback,
                                       std::function<void()> errorLoading) {
    // A null picture counts as known, too: one that couldn't be read isn't loaded again in this
    // run.
    if (const auto known = media_.find(mediaId); known != media_.end()) {
        callback(known->second);
        return;
    }
    if (!mediaRequests_.Join(mediaId, std::move(callback)))
        return;
    const std::string file = SafeFileName(mediaId);
    // An item with its own `SourceURL` is taken as it is, without file or server. After that a
    // file at hand is preferred; if it can't be read, the answer is null and the server isn't
    // asked.
    if (mediaItem && mediaItem->SourceURL)
        AnswerMedia(mediaId, mediaItem);
    else if (Network::CachedFile(Folder + file))
        AnswerMedia(mediaId, ReadKept(file, ParseMediaJSON).value_or(nullptr));
    else
        LoadMedia(mediaId, std::move(errorLoading));
}

void GalleryProvider::LoadMedia(const std::string& mediaId, std::function<void()> errorLoading) {
    // What came but can't be read counts as no picture for the rest of this run.
    const auto isUnreadable = std::make_shared<bool>(false);
    // The flag goes up before parsing and down after it, so an exception from `ParseMediaJSON`
    // leaves it up. It is shared because the completion below has to see the same one.
    const auto read = [=](const std::string& text) {
        *isUnreadable = true;
        const Media item = ParseMediaJSON(text);
        *isUnreadable = false;
        return item;
    };
    Load(newServerUrl(UrlEncoded(mediaId)), SafeFileName(mediaId), read,
         [=, this](DownloadStatus, const std::optional<Media>& item) {
             if (item || *isUnreadable) {
                 AnswerMedia(mediaId, item.value_or(nullptr));
                 return;
             }
             // The text never came, so nothing is remembered and the picture can be asked for
             // again. This differs from an unreadable one, which is answered with null.
             mediaRequests_.GiveUp(mediaId);
             if (errorLoading)
                 errorLoading();
         });
}

void GalleryProvider::AnswerMedia(const std::string& mediaId, const Media& item) {
    media_[mediaId] = item;
    mediaRequests_.Answer(mediaId, item);
}

// --- Files ---

namespace {

std::string ImageName(const MediaItem& item, const std::string& attachmentId) {
    // The attachment is part of the name, so each size of a picture has a file of its own.
    return SafeFileName(item.MediaID + "_" + attachmentId + item.Extension(attachmentId));
}

std::string ImageFile(const MediaItem& item, const std::string& attachmentId) {
    const std::string name = ImageName(item, attachmentId);
    // The result needn't exist: if no file is found, it is the place where a download will be
    // written.
    return Network::CachedFile(Folder + name).value_or(KeptFile(name));
}

/// In an earlier layout the names had no extension.
void RenameOldFile(const MediaItem& item, const std::string& attachmentId) {
    const std::string old = KeptFile(SafeFileName(item.MediaID + "_" + attachmentId));
    const std::string now = KeptFile(ImageName(item, attachmentId));
    // For an attachment without an extension both names are the same. Without this check the file
    // would be found under `now` and deleted as its own old copy.
    if (old == now || !Utils::IsFileExists(old))
        return;
    // When both are there, the one with the extension stays.
    if (Utils::IsFileExists(now))
        Utils::DeleteFileSafe(old);
    else
        Utils::MoveFileSafe(old, now);
}

}  // namespace

std::optional<std::string> GalleryProvider::ImagePath(const std::string& imageId,
                                                      const std::string& attachmentId) const {
    const Media item = getMedia(imageId);
    // A path says only that the picture is known, not that its file is there already.
    return item ? std::optional(ImageFile(*item, attachmentId)) : std::nullopt;
}

void GalleryProvider::RequestMediaAttachment(const std::string& imageId,
                                             const std::string& attachmentId,
                                             Callback<std::string> callback) {
    // For a picture whose description isn't known the callback is never called.
    const Media item = getMedia(imageId);
    if (!item)
        return;
    // Has to come before `ImageFile` looks for the file, or a picture kept under its old name
    // would be downloaded again.
    RenameOldFile(*item, attachmentId);
    DownloadAttachment(ImageFile(*item, attachmentId), cdnUrl(imageId, attachmentId),
                       std::move(callback));
}

void GalleryProvider::RequestMediaAttachment(const MediaItem& mediaItem,
                                             const std::string& attachmentId,
                                             Callback<std::string> callback) {
    std::string address = mediaItem.SourceURL.value_or("");
    // A source "a/b" or "a/b/" with the attachment "c" gives "a/b/c" either way. Without a source
    // the address stays empty, and only a file that is there already can be answered.
    if (!address.empty())
        address += (address.ends_with('/') ? "" : "/") + attachmentId;
    DownloadAttachment(ImageFile(mediaItem, attachmentId), address, std::move(callback));
}

void GalleryProvider::DownloadAttachment(const std::string& imagePath, const std::string& imageUrl,
                                         Callback<std::string> callback) {
    if (Utils::IsFileExists(imagePath)) {
        callback(imagePath);
        return;
    }
    // Requests are told apart by the file they write, so two calls for the same picture never
    // write it at the same time.
    if (!attachmentRequests_.Join(imagePath, std::move(callback)))
        return;
    if (imageUrl.empty()) {
        // The callback has joined by now, so the request must be closed; otherwise later calls for
        // this file would wait for a download that never began.
        attachmentRequests_.GiveUp(imagePath);
        return;
    }
    Network::DownloadFile::Params parameters;
    parameters.ContentType = "image/*";
    Network::DownloadFile::Load(imageUrl, imagePath, std::move(parameters),
                                [=, this](DownloadStatus status) {
                                    if (status == DownloadStatus::Complete)
                                        attachmentRequests_.Answer(imagePath, imagePath);
                                    else
                                        attachmentRequests_.GiveUp(imagePath);
                                });
}

void GalleryProvider::ForgetAttachment(const std::string& imageId,
                                       const std::string& attachmentId) {
    if (const Media item = getMedia(imageId))
        Utils::DeleteFileSafe(KeptFile(ImageName(*item, attachmentId)));
}

// --- What is known already ---

std::optional<std::string> GalleryProvider::getFolderId(const std::string& tag) const {
    // The key has to be the file name that `RequestGalleryTags` passes on; before its answer the
    // map is empty and no folder is found.
    const Tags tags = Find(galleryTags_.known, "tags");
    const auto folder = tags.find(tag);
    return folder == tags.end() ? std::nullopt : std::optional(folder->second);
}

GalleryProvider::MediaIds GalleryProvider::getFolderMedia(const std::string& folderId) const {
    return Find(galleryFolderMedia_.known, SafeFileName(folderId));
}

GalleryProvider::Media GalleryProvider::getMedia(const std::string& mediaId) const {
    return Find(media_, mediaId);
}

}  // namespace Corvane::Service::Gallery

#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "services/online/GalleryFolderData.h"
#include "services/online/MediaItem.h"
#include "services/online/SharedRequests.h"

namespace Corvane::Service::Gallery {

/// The pictures of sky objects, events and news. An object's tag leads to a folder, a folder to the
/// ids of its pictures, an id to what is known about a picture, and one of its attachments to a
/// file. What a server has told is kept; without one the packaged gallery answers.
///
/// Answers come at once when they are known already, else later; nobody answers when nothing can be
/// had. Everybody who asks for the same shares one download. Main thread.
class GalleryProvider {
public:
    using Tags = std::map<std::string, std::string>;  // folder ids
    using Folders = std::vector<GalleryFolderData>;
    using MediaIds = std::vector<std::string>;
    /// Null: it can't be read.
    using Media = std::shared_ptr<const MediaItem>;
    template <class T>
    using Callback = std::function<void(const T&)>;

    /// The one that all share.
    static GalleryProvider& Instance();

    void RequestGalleryTags(Callback<Tags> callback);
    void RequestGalleryFolders(Callback<Folders> callback);
    void RequestGalleryFolderMedia(const std::string& folderId, Callback<MediaIds> callback);
    /// A piece of news brings its own `mediaItem`. `errorLoading` hears that there is none now.
    void RequestMediaData(const std::string& mediaId, const Media& mediaItem,
                          Callback<Media> callback, std::function<void()> errorLoading = {});
    /// The file of one size, such as "320x180". What the picture is must be known already.
    void RequestMediaAttachment(const std::string& imageId, const std::string& attachmentId,
                                Callback<std::string> callback);
    /// The same for a piece of news, whose pictures lie at its own address.
    void RequestMediaAttachment(const MediaItem& mediaItem, const std::string& attachmentId,
                                Callback<std::string> callback);
    /// Its file is damaged: the next request loads it anew.
    void ForgetAttachment(const std::string& imageId, const std::string& attachmentId);

    // What is known already
    std::optional<std::string> getFolderId(const std::string& tag) const;
    MediaIds getFolderMedia(const std::string& folderId) const;
    Media getMedia(const std::string& mediaId) const;
    /// Where the file is, or will be once it has been loaded. None for an unknown picture.
    std::optional<std::string> ImagePath(const std::string& imageId,
                                         const std::string& attachmentId) const;

private:
    template <class List>
    struct Lists {
        std::map<std::string, List> known;
        SharedRequests<List> requests;
    };
    template <class List, class Reader>
    void RequestList(Lists<List>& lists, const std::string& file, const std::string& address,
                     Reader read, Callback<List> callback);
    void AnswerMedia(const std::string& mediaId, const Media& item);
    void LoadMedia(const std::string& mediaId, std::function<void()> errorLoading);
    void DownloadAttachment(const std::string& imagePath, const std::string& imageUrl,
                            Callback<std::string> callback);

    Lists<Tags> galleryTags_;
    Lists<Folders> galleryFolders_;
    Lists<MediaIds> galleryFolderMedia_;
    std::map<std::string, Media> media_;
    SharedRequests<Media> mediaRequests_;
    SharedRequests<std::string> attachmentRequests_;
};

}  // namespace Corvane::Service::Gallery

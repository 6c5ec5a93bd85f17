#pragma once

#include <string>

namespace Engine::Android {

/// Hands texts and pictures to other programs. Every operation answers whether it was accepted;
/// here none is. An empty path means no attachment.
class Sharing {
public:
    virtual ~Sharing() = default;

    virtual bool OpenSharePanel(const std::string& text, const std::string& path,
                                const std::string& contentType) {
        (void)text, (void)path, (void)contentType;
        return false;
    }
    /// `target`: "twitter", "facebook", "instagram".
    virtual bool OpenSpecificSharePanel(const std::string& target, const std::string& text,
                                        const std::string& path, const std::string& contentType) {
        (void)target, (void)text, (void)path, (void)contentType;
        return false;
    }
    virtual bool SaveToGallery(const std::string& title, const std::string& description,
                               const std::string& album, const std::string& path) {
        (void)title, (void)description, (void)album, (void)path;
        return false;
    }
    virtual bool OpenRate(const std::string& appId) {
        (void)appId;
        return false;
    }
    /// The picture at `path` is new or has changed.
    virtual void UpdateThumbnail(const std::string& path) { (void)path; }
    virtual bool SendMail(const std::string& to, const std::string& subject,
                          const std::string& text, const std::string& attachment) {
        (void)to, (void)subject, (void)text, (void)attachment;
        return false;
    }
};

}  // namespace Engine::Android

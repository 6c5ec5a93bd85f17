#pragma once

#include <string>

#include "services/online/MediaLink.h"

enum class LinkType { Tessarin2, Kelvara2, Store, Copyright, External };

/// What a link of a piece of news leads to, and how its button reads.
struct LinkVisibilityInfo {
    explicit LinkVisibilityInfo(const Corvane::Service::Gallery::MediaLink& link);

    std::string localizedTitle;  // "Show in space"
    std::string secondaryTitle;  // "Saturn"; may be empty
    std::string iconName;
    LinkType type;
    bool visible;  // It gets a button.
    bool useSecondaryTitle = false;

    const std::string& Title() const {
        return useSecondaryTitle && !secondaryTitle.empty() ? secondaryTitle : localizedTitle;
    }
};

#pragma once

#include <optional>
#include <string>

namespace Corvane::Network {

/// Where a file or folder that servers bring can be read: in the temporary cache, or else its
/// packaged copy in content/data/Online, which has the names and formats of that cache. None when
/// it is in neither. Whoever writes, writes to the cache. Any thread.
std::optional<std::string> CachedFile(const std::string& name);
/// Only the packaged copy.
std::optional<std::string> PackagedFile(const std::string& name);

}  // namespace Corvane::Network

#pragma once

namespace Corvane {

/// The folder of downloaded content packs, below the persistent folder.
constexpr const char* StorageDirName = "Storage";

}  // namespace Corvane

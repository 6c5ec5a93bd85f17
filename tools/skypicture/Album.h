#pragma once

#include <filesystem>

/// Takes all pictures of the album, and lays them out on one sheet. Answers the program's exit
/// code: the last one of a picture that isn't 0.
int MakeAlbum(const std::filesystem::path& folder);

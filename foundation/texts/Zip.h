#pragma once

#include <filesystem>

/// Unpacks archives. Everything runs on the calling thread, whichever it is, and throws an IoError
/// that names the file and the reason. A file gets its name when all of the archive is unpacked:
/// after an error, or when the program is stopped, everything is as it was. What becomes far larger
/// than archives do is an error, too.
namespace Corvane::Zip {

/// Unpacks one gzip file. Without a source nothing happens.
void UnzipFile(const std::filesystem::path& srcFile, const std::filesystem::path& dstFile);

/// Unpacks the files of a zip archive, with their folders. Left out are names with ".ini" in them
/// and those that lead out of the folder. Other files that are there already stay.
void ExtractFiles(const std::filesystem::path& zipPathAndFile,
                  const std::filesystem::path& outputFolder);

/// Whether every entry fits its checksum. What can't be opened as a zip archive throws, as does
/// what becomes far too large.
bool TestArchive(const std::filesystem::path& zipPathAndFile);

}  // namespace Corvane::Zip

/*
 * Keeps the gallery folder in step with the table of pictures. Build takes the pictures that are
 * missing, writes the documents and deletes whatever no row accounts for. FindMistakes compares
 * the same table with the folder without changing it, and Check adds the total size to that. Both
 * sides make their documents with MakeDocuments, so a document counts as old as soon as its text
 * differs from a fresh one.
 */
#include "tools/gallery/Build.h"

#include <fmt/format.h>

#include <algorithm>
#include <atomic>
#include <set>
#include <thread>

#include "engine/runtime/Files.h"
#include "tools/gallery/Documents.h"
#include "tools/gallery/Pictures.h"
#include "tools/gallery/WantedPictures.h"
#include "tools/maps/Picture.h"
#include "tools/texts/Texts.h"

namespace Corvane::GalleryTool {

namespace fs = std::filesystem;

namespace {

constexpr int Programs = 6;  // at the same time
constexpr size_t MostBytes = 24'000'000;

fs::path FolderOf(const fs::path& content) {
    return content / "data/Online/Gallery";
}

/// Answers how many couldn't be taken.
int TakeMissing(const fs::path& gallery, const std::vector<PictureRow>& pictures) {
    // The threads share this index. Each increment hands a picture to exactly one of them, and a
    // thread ends when its number is past the last picture.
    std::atomic<size_t> next = 0;
    std::atomic<int> failures = 0;
    const auto work = [&] {
        for (size_t i = next++; i < pictures.size(); i = next++) {
            // Finished pictures are skipped, so another run after a failure takes only the rest.
            if (IsTaken(gallery, pictures[i]))
                continue;
            // An exception that left the thread would end the whole program. Caught here it costs
            // one picture, and the thread goes on with the next.
            try {
                Take(gallery, pictures[i]);
                fmt::print("{}\n", pictures[i].id);
                std::fflush(stdout);
            } catch (const std::exception& error) {
                fmt::print(stderr, "{}: {}: {}\n", pictures[i].place, pictures[i].id, error.what());
                ++failures;
            }
        }
    };
    std::vector<std::jthread> threads;
    for (int i = 0; i < Programs; ++i)
        threads.emplace_back(work);
    // Destroying a jthread waits for its end, so the number of failures is final before it is
    // returned.
    threads.clear();
    return failures;
}

// Names for every size of every row, whether the file exists or not.
std::set<std::string> PictureNames(const fs::path& gallery, const std::vector<PictureRow>& rows) {
    std::set<std::string> names;
    for (const PictureRow& row : rows)
        for (const auto& size : Sizes)
            names.insert(FileOf(gallery, row, size).filename());
    return names;
}

/// Between 0 and 1.
float BrightestOf(const Maps::Picture& picture) {
    float brightest = 0;
    for (int y = 0; y < picture.Height(); ++y) {
        for (int x = 0; x < picture.Width(); ++x) {
            const Engine::Vector3& colour = picture.At(x, y);
            brightest = std::max({brightest, colour.x, colour.y, colour.z});
        }
    }
    return brightest;
}

/// Of the light in both pictures the share that is elsewhere in the other one: small things on
/// black count as much as large ones.
float Difference(const Maps::Picture& a, const Maps::Picture& b) {
    float elsewhere = 0, light = 0;
    for (int y = 0; y < a.Height(); ++y) {
        for (int x = 0; x < a.Width(); ++x) {
            // Only the green channel is compared. One spot of 0.5 at different places in the two
            // pictures gives 1 / 1 = 1, at the same place 0 / 1 = 0. Two black pictures count as
            // equal. The second picture must be at least as large as the first.
            elsewhere += std::abs(a.At(x, y).y - b.At(x, y).y);
            light += a.At(x, y).y + b.At(x, y).y;
        }
    }
    return light > 0 ? elsewhere / light : 0;
}

std::vector<std::string> LookAtPictures(const fs::path& gallery,
                                        const std::vector<PictureRow>& pictures) {
    // Shares of 1: a picture whose brightest channel stays below 0.15 is nearly black, and two
    // that differ in less than 2 % of their light look alike.
    constexpr float Dark = 0.15f, Same = 0.02f;
    std::vector<std::string> mistakes;
    std::vector<std::pair<std::string, Maps::Picture>> seen;
    for (const PictureRow& picture : pictures) {
        if (!IsTaken(gallery, picture)) {
            mistakes.push_back(picture.place + ": " + picture.id + " lacks a size");
            continue;
        }
        // Every picture is compared with all earlier ones, 4950 pairs for 100 pictures, so the
        // work is kept to 64 × 36 points for each.
        const auto small = Maps::Picture::Load(FileOf(gallery, picture, Sizes[1])).Scaled(64, 36);
        if (BrightestOf(small) < Dark)
            mistakes.push_back(picture.place + ": " + picture.id + " is nearly black");
        for (const auto& [id, other] : seen)
            if (Difference(small, other) < Same)
                mistakes.push_back(picture.place + ": " + picture.id + " looks like " + id);
        // Added after the comparison, so a picture never meets itself and each pair is reported
        // once, under the later picture.
        seen.emplace_back(picture.id, small);
    }
    return mistakes;
}

std::vector<std::string> LookAtWords(const std::vector<PictureRow>& pictures) {
    std::vector<std::string> mistakes;
    for (const PictureRow& picture : pictures)
        for (size_t i = 0; i < picture.words.size(); ++i)
            if (picture.words[i].name.empty() || picture.words[i].sentence.empty())
                mistakes.push_back(picture.place + ": no name or no sentence in \"" +
                                   Texts::Languages()[i] + "\"");
    return mistakes;
}

std::vector<std::string> LookForObjects(const fs::path& content,
                                        const std::vector<PictureRow>& pictures) {
    auto found = PicturesByObject(pictures);
    std::vector<std::string> mistakes;
    // For an object without pictures the lookup makes an empty list, which is then reported as 0.
    // More pictures than wanted are no mistake.
    for (const auto& [tag, wanted] : WantedPictures(content))
        if (const size_t count = found[tag].size(); count < size_t(wanted))
            mistakes.push_back(fmt::format("{} has {} of {} pictures", tag, count, wanted));
    return mistakes;
}

}  // namespace

int Build(const fs::path& content) {
    const fs::path gallery = FolderOf(content);
    const std::vector<PictureRow> pictures = ReadGallery(content);
    MakePlaceholders(content);
    // Failures don't stop the build: documents are still written and old files removed, and only
    // the exit code tells of them.
    const int failures = TakeMissing(gallery, pictures);
    const auto documents = MakeDocuments(pictures);
    for (const auto& [name, text] : documents)
        Engine::Files::WriteAtomically(gallery / name, text);
    const std::set<std::string> names = PictureNames(gallery, pictures);
    // Everything in the folder that is neither a picture of the table nor a document is deleted,
    // so nothing else can be kept there. This relies on both sets of names being complete.
    for (const auto& entry : fs::directory_iterator(gallery))
        if (const std::string name = entry.path().filename();
            !names.contains(name) && !documents.contains(name))
            fs::remove(entry.path());  // Its row is gone.
    return failures == 0 ? 0 : 1;
}

std::vector<std::string> FindMistakes(const fs::path& content) {
    const fs::path gallery = FolderOf(content);
    const std::vector<PictureRow> pictures = ReadGallery(content);
    std::vector<std::string> mistakes = LookAtWords(pictures);
    std::ranges::copy(LookForObjects(content, pictures), std::back_inserter(mistakes));
    std::ranges::copy(LookAtPictures(gallery, pictures), std::back_inserter(mistakes));
    // Makes the documents anew in memory and compares them with the files.
    for (const auto& [name, text] : MakeDocuments(pictures))
        if (Engine::Files::TryRead(gallery / name) != text)
            mistakes.push_back((gallery / name).string() + " is old: gallery build");
    return mistakes;
}

int Check(const fs::path& content) {
    const std::vector<std::string> mistakes = FindMistakes(content);
    for (const std::string& mistake : mistakes)
        fmt::print("{}\n", mistake);
    // Counts all files in the folder, documents included.
    size_t bytes = 0;
    for (const auto& entry : fs::directory_iterator(FolderOf(content)))
        bytes += entry.file_size();
    fmt::print("{:.1f} of {:.0f} MB\n", double(bytes) / 1e6, double(MostBytes) / 1e6);
    // Exactly 24,000,000 bytes still pass. The megabytes printed above are decimal, so that limit
    // reads as 24.
    return mistakes.empty() && bytes <= MostBytes ? 0 : 1;
}

int Sheet(const fs::path& content, const fs::path& folder) {
    // Succeeds only if at least one sheet was made.
    return MakeSheets(FolderOf(content), ReadGallery(content), folder) > 0 ? 0 : 1;
}

}  // namespace Corvane::GalleryTool

/*
 * Makes the packaged infographics from their table, and from these a contact sheet or archives. In
 * Build the plans are read, portraits taken, drawings made as SVG one after another, then
 * converted to PNG by several threads; the lists of items come after that. MakeSheet and
 * MakeArchives draw nothing: they read the files that Build left, so it has to run first. All
 * three find the files through FileOf and the same table, with paths relative to the project's
 * folder.
 */
#include "tools/infographics/Build.h"

#include <fmt/format.h>
#include <zip.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <set>
#include <sstream>
#include <thread>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/render/ImageCodec.h"
#include "engine/runtime/Files.h"
#include "foundation/device/BuildConstants.h"
#include "tools/infographics/Pictures.h"
#include "tools/maps/Command.h"
#include "tools/maps/Picture.h"
#include "tools/missions/Flights.h"
#include "tools/tables/TextTable.h"

namespace Corvane::Infographics {

namespace fs = std::filesystem;

namespace {

const fs::path Items = "content/data/Info/Infographics";
const fs::path Packaged = "content/data/Online/Infographics";
const fs::path Scratch = "build/infographics";
// Part of the path of every packaged picture, and the content of version.txt. It must stay a whole
// number, because MakeArchives counts on from it.
constexpr const char* Version = "1";

/// What one object shows.
struct Plan {
    std::string tag;
    Names pictures, texts;
};

Names Split(const std::string& text) {
    std::istringstream stream(text);
    return {std::istream_iterator<std::string>(stream), {}};
}

// A row with the objects "Mars Venus" gives two plans with the same pictures and texts.
std::vector<Plan> ReadPlans() {
    std::vector<Plan> plans;
    const auto table = Catalog::TextTable::Read("content/catalog/infographics.tsv");
    for (size_t i = 0; i < table.Size(); ++i) {
        const Names pictures = Split(table[i].Text("pictures"));
        if (pictures.size() % 2 != 0)
            table[i].Fail("two pictures share a line: expected an even number");
        for (const std::string& tag : Split(table[i].Text("objects")))
            plans.push_back({tag, pictures, Split(table[i].Text("texts"))});
    }
    return plans;
}

fs::path FileOf(const std::string& tag, const std::string& key) {
    return Packaged / Version / "en" / (tag + "@2") / (key + "_&&_" + tag + "@2.png");
}

void WriteItems(const Plan& plan) {
    std::string lines;
    // Both calls add to the same `lines`, so a comma comes before every item but the very first,
    // also between the last picture and the first text. Keys go in as they are: they must not
    // contain quotes or backslashes.
    const auto add = [&](const Names& keys, const char* type) {
        for (const std::string& key : keys)
            lines += fmt::format("{}{{ \"name\": \"{}\", \"type\": \"{}\" }}",
                                 lines.empty() ? "" : ",\n  ", key, type);
    };
    add(plan.pictures, "image");
    add(plan.texts, "text");
    Engine::Files::WriteAtomically(fs::absolute(Items / (plan.tag + ".json")),
                                   "[ " + lines + " ]\n");
}

/// Few colours make small files.
void Convert(const std::string& svg, const fs::path& target) {
    // Named after the target, which holds key and tag, so that threads don't write over each
    // other's drawings. No target may therefore occur twice among the jobs.
    const fs::path drawing = Scratch / (target.stem().string() + ".svg");
    fs::path full = drawing;
    full.replace_extension(".png");
    Engine::Files::WriteAtomically(fs::absolute(drawing), svg);
    fs::create_directories(target.parent_path());
    // Zoom 2 fits the "@2" in the names. The full picture is only a step on the way: pngquant
    // reduces it to at most 96 colours and writes the target.
    Maps::OutputOf({"rsvg-convert", "--unlimited", "--zoom", "2", "--output", full, drawing});
    Maps::OutputOf(
        {"pngquant", "--force", "--strip", "--speed", "1", "--output", target, "96", full});
    fs::remove(drawing);
    fs::remove(full);
}

// The drawing is finished text, so the threads need nothing from Pictures or Portraits.
struct Job {
    std::string svg;
    fs::path target;
};

void ConvertAll(const std::vector<Job>& jobs) {
    constexpr int Workers = 3;
    std::atomic<size_t> next = 0;
    std::atomic<bool> hasFailed = false;
    std::vector<std::thread> workers;
    for (int i = 0; i < Workers; ++i)
        workers.emplace_back([&] {
            // `next++` hands each index to one thread only. After a failure no new job starts, but
            // those under way are finished.
            for (size_t at = next++; at < jobs.size() && !hasFailed; at = next++) {
                try {
                    Convert(jobs[at].svg, jobs[at].target);
                } catch (const std::exception& error) {
                    // Caught here because an exception that leaves a thread ends the whole
                    // program. The flag carries the failure to the caller.
                    fmt::print(stderr, "{}: {}\n", jobs[at].target.string(), error.what());
                    hasFailed = true;
                }
            }
        });
    // The threads use the locals of this function, so they must end before it returns or throws.
    for (std::thread& worker : workers)
        worker.join();
    if (hasFailed)
        throw Engine::IoError("not all pictures could be written");
}

// Reads the whole table again, so a build of a few objects still counts the pictures of all.
std::vector<fs::path> PackagedFiles() {
    std::vector<fs::path> files;
    for (const Plan& plan : ReadPlans())
        for (const std::string& key : plan.pictures)
            files.push_back(FileOf(plan.tag, key));
    return files;
}

// Needs the plans of all objects: with a selection it would delete the lists of the others. The
// pictures go altogether, since a full build draws each of them anew.
void RemoveOthers(const std::vector<Plan>& plans) {
    std::set<std::string> tags;
    for (const Plan& plan : plans)
        tags.insert(plan.tag);
    if (fs::exists(Items))
        for (const auto& file : fs::directory_iterator(Items))
            if (!tags.contains(file.path().stem()))
                fs::remove(file);
    fs::remove_all(Packaged / Version);
}

std::vector<Job> Draw(const std::vector<Plan>& plans, Portraits& portraits) {
    const Missions::Flights flights;
    const auto bodies = Figures::ReadBodies("content");
    Pictures pictures(bodies, Figures::ReadCraft("content"), portraits);
    std::vector<Job> jobs;
    for (const Plan& plan : plans)
        for (const std::string& key : plan.pictures)
            jobs.push_back({pictures.Draw(key, plan.tag), FileOf(plan.tag, key)});
    return jobs;
}

}  // namespace

void Build(const Names& tags) {
    // Before anything is removed: without them no picture could be written.
    for (const char* program : {"rsvg-convert", "pngquant"})
        Maps::OutputOf({program, "--version"});
    const std::vector<Plan> all = ReadPlans();
    std::vector<Plan> plans = all;
    // Without tags every plan stays.
    std::erase_if(plans, [&](const Plan& plan) {
        return !tags.empty() && !std::ranges::count(tags, plan.tag);
    });
    Portraits portraits(Scratch / "portraits");
    // Only a full build starts afresh. With tags, the portraits and the files of other objects
    // remain.
    if (tags.empty()) {
        portraits.Forget();
        RemoveOthers(all);
    }
    // Tags that begin with a letter are taken as bodies, from all plans and not just the chosen
    // ones; craft are limited to the chosen. Split gives no empty words, so there is a first
    // letter to test.
    Names bodies;
    for (const Plan& plan : all)
        if (std::isalpha(plan.tag[0]))
            bodies.push_back(plan.tag);
    portraits.TakeBodies(bodies);
    std::vector<Figures::Craft> craft = Figures::ReadCraft("content");
    std::erase_if(craft, [&](const Figures::Craft& each) {
        return !std::ranges::count(plans, each.tag, &Plan::tag);
    });
    portraits.TakeCraft(craft);
    // The portraits have to be there before drawing starts. If a conversion fails, this throws,
    // and neither the lists nor the version are written.
    ConvertAll(Draw(plans, portraits));
    for (const Plan& plan : plans)
        WriteItems(plan);
    Engine::Files::WriteAtomically(fs::absolute(Packaged / "version.txt"),
                                   std::string(Version) + "\n");
    // A picture that isn't there adds nothing to the size but is still in the number, as can
    // happen after a build with tags.
    uintmax_t size = 0;
    const auto files = PackagedFiles();
    for (const fs::path& file : files)
        size += fs::exists(file) ? fs::file_size(file) : 0;
    fmt::print("{} pictures, {} kB together\n", files.size(), size / 1000);
}

// A name may be an object's tag or a picture's key; with none, all pictures are shown.
void MakeSheet(const fs::path& file, const Names& names) {
    std::vector<fs::path> files;
    for (const Plan& plan : ReadPlans())
        for (const std::string& key : plan.pictures)
            if (names.empty() || std::ranges::count(names, plan.tag) ||
                std::ranges::count(names, key))
                files.push_back(FileOf(plan.tag, key));
    if (files.empty())
        throw Engine::ArgumentError("no pictures have this name");
    // Rounds up: 13 pictures in 6 columns need (13 + 5) / 6 = 3 rows.
    const int columns = files.size() > 60 ? 10 : 6,
              rows = (int(files.size()) + columns - 1) / columns;
    // Multiplies first, as 130 / 299 in whole numbers would be 0. A width of 200 gives a height of
    // 86.
    const int width = files.size() > 60 ? 200 : 299, height = width * 130 / 299, gap = 4;
    Maps::Picture sheet(columns * (width + gap), rows * (height + gap));
    for (size_t i = 0; i < files.size(); ++i) {
        const Maps::Picture picture = Maps::Picture::Load(files[i]).Scaled(width, height);
        // Picture 7 in 6 columns stands in column 1 and row 1, so at 303, 134 with the larger
        // size.
        const int left = int(i) % columns * (width + gap), top = int(i) / columns * (height + gap);
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x)
                sheet.At(left + x, top + y) = picture.At(x, y);
    }
    sheet.Save(file);
    fmt::print("written: {}, {} pictures\n", file.string(), files.size());
}

void MakeArchives(const fs::path& folder) {
    // One above the packaged version: "1" gives archives under "2".
    const std::string version = std::to_string(std::stoi(Version) + 1);
    const auto& languages =
        std::get<Names>(*BuildConstants::Find("SupportedLanguages", "supportedLanguages"));
    size_t count = 0;
    for (const Plan& plan : ReadPlans())
        for (const std::string& language : languages)
            for (const char* scale : {"1", "1.5", "2", "3", "4"}) {
                const std::string path = language == "zh_TW" ? "zh" : language;
                const fs::path archive = folder / "Infographics" / version / path /
                                         fmt::format("{}@{}.zip", plan.tag, scale);
                fs::create_directories(archive.parent_path());
                int error = 0;
                // Truncating drops the entries of an archive from an earlier run, which would
                // otherwise stay beside the new ones.
                zip_t* zip = zip_open(archive.c_str(), ZIP_CREATE | ZIP_TRUNCATE, &error);
                if (!zip)
                    throw Engine::IoError(archive.string() + " can't be written");
                // Every language and scale gets the same packaged picture; only the name inside
                // the archive tells the scale.
                for (const std::string& key : plan.pictures) {
                    const std::string name = fmt::format("{}_&&_{}@{}.png", key, plan.tag, scale);
                    // libzip only notes the source here and reads it in zip_close, so the file
                    // must stay in place until then. 0 and -1 mean from the start to the end.
                    zip_file_add(zip, name.c_str(),
                                 zip_source_file(zip, FileOf(plan.tag, key).c_str(), 0, -1), 0);
                }
                if (zip_close(zip) != 0)
                    throw Engine::IoError(archive.string() + ": " + zip_strerror(zip));
                ++count;
            }
    // Comes last, so a run that throws on the way doesn't announce a version whose archives are
    // incomplete.
    Engine::Files::WriteAtomically(fs::absolute(folder / "Infographics/version.txt"),
                                   version + "\n");
    fmt::print("{} archives, version {}\n", count, version);
}

}  // namespace Corvane::Infographics

/*
 * Turns text descriptions of craft into triangle models, one part a line. ModelFiles::Get parses
 * each line into a Line and hands it to a Reader, which looks up the maker in Parts, lets Placed
 * turn, move and repeat the result, and adds it to the open group or to the model. Options are
 * marked as used when something asks for them, so CheckAllUsed must come after all the asking. The
 * fit or land line is kept until Finish, since centre and radius depend on every corner. Finished
 * then applies that frame to the corners.
 */
#include "tools/craft/ModelFile.h"

#include <fmt/format.h>

#include <charconv>
#include <fstream>
#include <functional>
#include <limits>
#include <optional>
#include <set>
#include <sstream>

#include "engine/core/Errors.h"
#include "tools/craft/Atlas.h"

namespace Corvane::Craft {

using Engine::FormatError;
using Engine::Quaternion;

namespace {

// Empty means the word isn't a list of numbers: "1,2" gives two, while "1," and "steel" give none.
// Line tells values from option names by this.
std::vector<float> Numbers(const std::string& word) {
    std::vector<float> numbers;
    const char *at = word.data(), *end = at + word.size();
    while (true) {
        float number;
        const auto [next, error] = std::from_chars(at, end, number);
        if (error != std::errc() || (next != end && *next != ','))
            return {};
        numbers.push_back(number);
        if (next == end)
            return numbers;
        at = next + 1;
    }
}

/// A line of a description: the part, its plain words, and its options with their values.
class Line {
public:
    explicit Line(const std::string& text) {
        std::istringstream words(text.substr(0, text.find('#')));
        words >> part;
        std::vector<std::string>* values = &plain_;
        // Only materials and names of groups: behind a part and behind "back"
        bool takesName = part != "fit" && part != "land";
        // "box steel size 2 back gold" gives the plain word steel, size with 2 and back with gold.
        // Without a name due, a word that isn't numeric opens a new option.
        for (std::string word; words >> word;) {
            const bool isName = values->empty() && takesName;
            if (isName || !Numbers(word).empty()) {
                values->push_back(word);
            } else {
                // Map entries stay where they are as others are added, so the pointer holds.
                values = &options_[word];
                takesName = word == "back";
            }
        }
    }

    std::string part;

    bool Has(const char* option) {
        // Asking counts as use even when the option is absent; CheckAllUsed only complains of what
        // nobody asked for.
        used_.insert(option);
        return options_.contains(option);
    }
    /// The first plain word.
    std::string Name() const {
        if (plain_.empty())
            throw FormatError(part + " needs a name");
        return plain_[0];
    }
    /// All points of an option, or of the plain words behind the first one.
    std::vector<std::vector<float>> Points(const char* option, size_t parts) {
        const std::vector<std::string>& words = option ? options_[option] : plain_;
        if (option)
            used_.insert(option);
        std::vector<std::vector<float>> points;
        for (size_t i = option ? 0 : 1; i < words.size(); ++i) {
            points.push_back(Numbers(words[i]));
            if (points.back().size() != parts)
                throw FormatError(fmt::format("{}: expected {} numbers with commas, got {}",
                                              option ? option : part, parts, words[i]));
        }
        return points;
    }
    /// One number stands for all parts when `spread` is on.
    std::vector<float> Values(const char* option, size_t parts, const std::vector<float>& absent,
                              bool spread = false) {
        if (!Has(option)) {
            if (absent.empty())
                throw FormatError(fmt::format("{} needs \"{}\"", part, option));
            return absent;
        }
        const auto& words = options_[option];
        std::vector<float> numbers = words.size() == 1 ? Numbers(words[0]) : std::vector<float>();
        if (spread && numbers.size() == 1)
            numbers.resize(parts, numbers[0]);
        if (numbers.size() != parts)
            throw FormatError(fmt::format("{}: expected {} numbers with commas", option, parts));
        return numbers;
    }
    float Number(const char* option, std::optional<float> absent = {}) {
        return Values(option, 1, absent ? std::vector{*absent} : std::vector<float>())[0];
    }
    Vector3 Vector(const char* option, std::optional<Vector3> absent = {}, bool spread = false) {
        const auto v = Values(
            option, 3, absent ? std::vector{absent->x, absent->y, absent->z} : std::vector<float>(),
            spread);
        return {v[0], v[1], v[2]};
    }
    Craft::Paint Paint() {
        const Vector3 tint = Vector("tint", Vector3::One, true);
        return {PictureOf(Name()), {tint.x, tint.y, tint.z, 1}};
    }
    /// Of the side that faces down.
    Craft::Paint BackPaint() {
        // A "back" without a word makes at() throw, and ModelFiles::Get adds file and line to
        // that. The tint goes to the front only, unless both sides share one paint.
        return Has("back") ? Craft::Paint{PictureOf(options_["back"].at(0))} : Paint();
    }
    void CheckAllUsed() const {
        for (const auto& [option, values] : options_)
            if (!used_.contains(option))
                throw FormatError(fmt::format("{} has no \"{}\"", part, option));
    }

private:
    std::vector<std::string> plain_;
    std::map<std::string, std::vector<std::string>> options_;
    std::set<std::string> used_;
};

std::vector<Vector2> Flat(const std::vector<std::vector<float>>& points) {
    std::vector<Vector2> flat;
    for (const auto& point : points)
        flat.push_back({point[0], point[1]});
    return flat;
}

std::vector<Vector3> TubePoints(Line& line) {
    const Vector3 from = line.Vector("from");
    std::vector<Vector3> points{from};
    for (const auto& p : line.Points("to", 3))
        points.push_back({p[0], p[1], p[2]});
    // The truss maker reads the first two points without a check of its own.
    if (points.size() < 2)
        throw FormatError(line.part + " needs \"to\"");
    return points;
}

using Maker = std::function<Solid(Line&)>;

const std::map<std::string, Maker>& Parts() {
    static const std::map<std::string, Maker> parts{
        {"box",
         [](Line& l) {
             const Vector3 size = l.Vector("size", {}, true);
             const auto top = l.Values("top", 2, {size.x, size.z}, true);
             return Box(size, {top[0], top[1]}, l.Paint());
         }},
        {"cylinder",
         [](Line& l) {
             const float r = l.Number("radius"), top = l.Number("top", r), h = l.Number("height");
             std::vector<Vector2> line{{r, -h / 2}, {top, h / 2}};
             // Points on the axis close both ends: the line then runs 0, r, top, 0 from bottom to
             // top.
             if (!l.Has("open")) {
                 line.insert(line.begin(), {0, -h / 2});
                 line.push_back({0, h / 2});
             }
             return Profile(line, int(l.Number("sides", 20)), false, l.Paint());
         }},
        {"sphere",
         [](Line& l) {
             return Sphere(l.Number("radius"), l.Number("from", -90), l.Number("upto", 90),
                           int(l.Number("sides", 20)), l.Paint());
         }},
        {"profile",
         [](Line& l) {
             return Profile(Flat(l.Points(nullptr, 2)), int(l.Number("sides", 20)), l.Has("soft"),
                            l.Paint());
         }},
        {"dish",
         [](Line& l) {
             return Dish(l.Number("radius"), l.Number("depth"), l.Number("feed", 0), l.Paint());
         }},
        {"panel",
         [](Line& l) {
             const auto size = l.Values("size", 2, {}, true);
             const auto front = l.Paint();
             return Panel({size[0], size[1]}, l.Number("cells", 8), front, l.BackPaint());
         }},
        {"tube",
         [](Line& l) {
             const float thick = l.Number("thick");
             return Tube(TubePoints(l), thick, l.Number("end", thick), int(l.Number("sides", 6)),
                         l.Paint());
         }},
        {"truss",
         [](Line& l) {
             const auto ends = TubePoints(l);
             return Truss(ends[0], ends[1], l.Number("wide"), int(l.Number("bays", 8)), l.Paint());
         }},
        {"wheel", [](Line& l) { return Wheel(l.Number("radius"), l.Number("wide"), l.Paint()); }},
        {"plate",
         [](Line& l) { return Plate(Flat(l.Points(nullptr, 2)), l.Number("thick"), l.Paint()); }},
    };
    return parts;
}

/// Puts a part to its places: turned and moved, then in a ring about y, then mirrored.
Solid Placed(const Solid& part, Line& line) {
    Solid one, ring, all;
    // The ring turns about the origin, so "at" has to be applied first: it sets how far from the
    // axis the copies stand.
    one.Add(part, {line.Vector("scale", Vector3::One, true),
                   Quaternion::Euler(line.Vector("turn", Vector3::Zero)),
                   line.Vector("at", Vector3::Zero)});
    const int count = int(line.Number("ring", 1));
    const float first = line.Number("begin", 0);
    // Ring 4 with begin 45 puts copies at 45, 135, 225 and 315 degrees; a ring below 1 leaves
    // nothing.
    for (int i = 0; i < count; ++i)
        ring.Add(one, {{1, 1, 1}, Quaternion::Euler(0, first + 360.f * i / count, 0), {}});
    all = ring;
    for (const auto& [option, scale] : {std::pair{"mirrorx", Vector3{-1, 1, 1}},
                                        {"mirrory", {1, -1, 1}},
                                        {"mirrorz", {1, 1, -1}}}) {
        if (line.Has(option)) {
            // Add gets a copy, since `all` grows meanwhile. Each mirror doubles what the one
            // before left: a ring of 3 with mirrorx and mirrorz makes 12.
            const Solid half = all;
            all.Add(half, {scale, {}, {}});
        }
    }
    return all;
}

/// The state while one description is read.
class Reader {
public:
    explicit Reader(ModelFiles& files) : files_(files) {}

    void Read(Line& line) {
        if (line.part == "for")
            return;  // Which satellites look like this: the bundles' matter
        if (line.part == "group") {
            // A group that is named again starts empty.
            groups_[group_ = line.Name()] = {};
        } else if (line.part == "end") {
            group_.clear();
        } else if (line.part == "fit" || line.part == "land") {
            frame_ = line;
        } else {
            (group_.empty() ? model_.solid : groups_[group_]).Add(Placed(Part(line), line));
        }
        // The options of these two are asked for in Finish, so a check here would refuse them all.
        if (line.part != "fit" && line.part != "land")
            line.CheckAllUsed();
    }

    // To be called once, after the last line, as it moves the model out of the reader.
    Model Finish() {
        // A description without an end of its own shows the whole craft.
        const auto ball = model_.solid.Surrounding();
        const bool isLanded = frame_.part == "land";
        model_.centre = frame_.Vector("centre", ball.centre);
        float radius = 0, bottom = std::numeric_limits<float>::max();
        for (const Corner& corner : model_.solid.corners) {
            radius = std::max(radius, Vector3::Distance(corner.position, model_.centre));
            bottom = std::min(bottom, corner.position.y);
        }
        model_.size = frame_.Number("size", 0.99f);
        // Finished divides by this radius: with the farthest corner at 4.95 and size 0.99 it is 5,
        // and that corner ends at 0.99.
        model_.radius = radius / model_.size;
        if (isLanded) {
            // People come to a landed craft from behind: it turns its face to them.
            model_.turn = Quaternion::Euler(0, frame_.Number("facing", 150), 0);
            constexpr float Sunk = 0.01f;  // No gap, where the ground isn't quite level
            StandOnGround(bottom, frame_.Number("feet", -0.5f) - Sunk);
        }
        // "facing" and "feet" are only asked for on land, so a fit line with one of them is
        // refused.
        frame_.CheckAllUsed();
        return std::move(model_);
    }

private:
    Solid Part(Line& line) {
        // Built-in parts come first, then groups of this description, then other files; a group
        // hides a file of the same name.
        if (const auto part = Parts().find(line.part); part != Parts().end())
            return part->second(line);
        if (line.part != "use")
            throw FormatError("there is no part called " + line.part);
        if (const auto group = groups_.find(line.Name()); group != groups_.end())
            return group->second;
        return files_.Get(line.Name()).solid;
    }

    /// As large as the ball allows with the feet at that height.
    void StandOnGround(float bottom, float feet) {
        const float middleX = model_.centre.x, middleZ = model_.centre.z;
        const auto fits = [&](float scale) {
            for (const Corner& corner : model_.solid.corners) {
                const Vector3& p = corner.position;
                const Vector3 q{(p.x - middleX) * scale, feet + (p.y - bottom) * scale,
                                (p.z - middleZ) * scale};
                if (q.Length() > 0.99f)
                    return false;
            }
            return true;
        };
        // A corner moves along a straight line as the scale grows. Starting inside the ball at
        // scale 0, it can't come back once it has left, so halving finds the largest scale that
        // fits. With feet at -0.51 all corners start at 0.51 from the middle.
        float good = 0, bad = 4 / model_.radius;
        for (int i = 0; i < 40; ++i)
            (fits((good + bad) / 2) ? good : bad) = (good + bad) / 2;
        model_.radius = 1 / good;
        // Chosen so that Finished puts the lowest corner at `feet`: bottom -2, feet -0.51 and
        // scale 0.3 give -0.3, and (-2 + 0.3) * 0.3 is -0.51 again.
        model_.centre.y = bottom - feet / good;
        model_.ground = bottom;
    }

    ModelFiles& files_;
    Model model_;
    std::map<std::string, Solid> groups_;
    std::string group_;
    // Stands in when a description has neither line, so that Finish gets its defaults.
    Line frame_{"fit"};
};

}  // namespace

Solid Model::Finished() const {
    Solid finished;
    const float scale = 1 / radius;
    // The move takes the centre to the origin; it has to be turned and scaled like the corners.
    finished.Add(solid, {{scale, scale, scale}, turn, turn * centre * -scale});
    // For a fitted model the factor is 1 over the largest distance, whatever its size: distance 5
    // and size 0.5 give radius 10, and 0.1 / 0.5 is 0.2.
    for (Corner& corner : finished.corners)
        if (corner.pictures > 0)
            corner.uv *= scale / size;
    return finished;
}

const Model& ModelFiles::Get(const std::string& name) {
    // References handed out stay valid while more models are read, as a map doesn't move its
    // entries.
    if (const auto known = models_.find(name); known != models_.end())
        return known->second;
    const auto file = folder_ / (name + ".txt");
    std::ifstream stream(file);
    if (!stream)
        throw FormatError("there is no " + file.string());
    Reader reader(*this);
    int number = 0;
    for (std::string text; std::getline(stream, text);) {
        ++number;
        try {
            if (Line line(text); !line.part.empty())
                reader.Read(line);
        } catch (const std::exception& error) {
            throw FormatError(fmt::format("{}:{}: {}", file.string(), number, error.what()));
        }
    }
    // The model is stored only after it's complete, so a failed reading leaves no entry.
    return models_[name] = reader.Finish();
}

}  // namespace Corvane::Craft

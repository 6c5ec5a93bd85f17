#include "tools/maps/Placemarks.h"

#include <fmt/format.h>

#include <cstdio>
#include <cstdlib>
#include <string_view>

#include "engine/core/Errors.h"
#include "engine/runtime/Files.h"

namespace Corvane::Maps {

namespace {

/// What stands between the first two tags of this name; empty when there is none.
std::string_view Between(std::string_view text, const std::string& tag) {
    const std::string open = "<" + tag + ">", close = "</" + tag + ">";
    const size_t begin = text.find(open), end = text.find(close);
    return begin == text.npos || end == text.npos || end < begin
               ? std::string_view()
               : text.substr(begin + open.size(), end - begin - open.size());
}

}  // namespace

std::vector<Placemark> ReadPlacemarks(const std::filesystem::path& file) {
    const std::string text = Engine::Files::Read(file);
    std::vector<Placemark> places;
    for (std::string_view rest = text; rest.find("<Placemark>") != rest.npos;) {
        const std::string_view entry = Between(rest, "Placemark");
        rest.remove_prefix(entry.data() + entry.size() - rest.data() + 1);
        Placemark place{std::string(Between(entry, "name")),
                        std::string(Between(entry, "role")),
                        float(std::atof(std::string(Between(entry, "pop")).c_str()) / 1000),
                        0,
                        0,
                        std::string(Between(entry, "description"))};
        const std::string coordinates(Between(entry, "coordinates"));
        if (place.name.empty() ||
            std::sscanf(coordinates.c_str(), " %f , %f", &place.longitude, &place.latitude) != 2)
            throw Engine::FormatError(fmt::format("{}: place {} has no name or no coordinates: {}",
                                                  file.string(), places.size() + 1,
                                                  std::string(entry.substr(0, 80))));
        places.push_back(std::move(place));
    }
    return places;
}

}  // namespace Corvane::Maps

/*
 * Joins folder and model to an icon path, with a fixed one for Santa.
 */
#include "sky/model/missions/MissionData.h"

namespace Corvane::Sky {

std::string MissionData::Icon() const {
    if (model == "Santa")
        return "Santa/Santa";
    return (type == "Satellite" ? "Satellites/" : "Missions/") + model;
}

}  // namespace Corvane::Sky

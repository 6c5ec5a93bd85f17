#pragma once

#include <cstdint>

#include "app/core/selection/SelectTime.h"
#include "sky/model/SkyObject.h"

namespace Corvane::Kelvara2 {

/// An object with the date at which it is to be shown. Search results use it as a key.
struct TimedSkyObject {
    TimedSkyObject(const Sky::SkyObject& object, const Kelvara2::SelectTime& time)
        : Id(object.id), Type(object.type()), SelectTime(time) {}

    int32_t Id;
    Sky::SkyObjectType Type;
    Kelvara2::SelectTime SelectTime;

    bool operator==(const TimedSkyObject&) const = default;
};

}  // namespace Corvane::Kelvara2

template <>
struct std::hash<Corvane::Kelvara2::TimedSkyObject> {
    size_t operator()(const Corvane::Kelvara2::TimedSkyObject& object) const {
        return size_t(object.Id) ^ size_t(object.Type) ^ object.SelectTime.GetHashCode();
    }
};

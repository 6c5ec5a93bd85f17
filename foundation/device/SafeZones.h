#pragma once

#include <optional>

#include "foundation/numbers/Insets.h"

/// How far the interface keeps away from notches and round corners. Main thread.
namespace Corvane::SafeZones {

/// What layouts apply, in pixels: what the screen takes away, scaled from a well-known phone to the
/// insets that the layouts were drawn with.
Insets GetInterfaceSafeZoneInsets();

/// What the screen takes away, in pixels.
Insets GetNativeSafeZoneInsets();
Insets GetEngineSafeZoneInsets();
/// For devices that tell it wrongly.
std::optional<Insets> SafeZoneInsetsForStrangeDevices();

/// A square screen counts as landscape.
bool IsPortrait();
/// In points: those of the layouts, and those of the phone that they were drawn for.
Insets DesignInsets();
Insets IPhoneXInsets();

}  // namespace Corvane::SafeZones

#pragma once

/// A number on the program's icon. This platform has none: both give an error line.
namespace ApplicationBadge {

int GetApplicationBadgeNumber();
void SetApplicationBadgeNumber(int value);

}  // namespace ApplicationBadge

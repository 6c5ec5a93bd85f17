#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "engine/core/Event.h"

/// What the program asks about the device that it runs on. Main thread, but for subscribing.
namespace Corvane::Device {

/// Rendering and features compare it with thresholds; 100 is everything. The device profile may
/// hold it; else `DynamicQuality` counts, which follows the frame rate; else what the device is
/// good for.
int Quality();
constexpr int QualityNotSet = -1;
int DynamicQuality();
void SetDynamicQuality(int quality);
/// Also raised by the first question for the quality.
Engine::Event<>& OnQualityChanged();
int ComputeQuality();
int ComputeAndroidQuality();
int ComputeIOSQuality();

std::string Model();
std::string Name();
/// Whether the model's name is the same or comes later in a dictionary.
bool IsAtLeast(const std::string& model);
std::string PlatformName();

/// Dots per inch, read once; 0 when unknown.
float dpi();
void ResetDPI();
/// Model names, or how they begin, and their dots per inch.
std::map<std::string, int>& CustomIOSDPIs();
float ComputeIOSDPI();

/// Whether the shorter side measures more than 4.7 inches; found out once.
bool IsTablet();
bool IsPortrait();
/// Height by width.
float Aspect();
bool IsIpad();
bool IsIpad3();
bool IsInSplitMode();
bool IsTouchPressureSupported();
bool Is12HourFormat();
std::optional<int> GetAndroidSDKInt();

/// Bundle, version and revision.
std::string GetVersionString();
/// For people who help users: a fact a line.
std::string GetDeviceDescription();
/// Its text comes at the end of the description.
std::function<std::string()>& GetDeviceAdditionalDescription();
std::string ToString();

}  // namespace Corvane::Device

#pragma once

/// Lets a finger feel that something happened, on devices that can do it. A desktop can't.
namespace Corvane::FeedbackEngine {

void Feedback();
/// Whether the device taps instead of buzzing.
bool HapticAvailable();
void Haptic();
void Vibrate();
void Prepare();

}  // namespace Corvane::FeedbackEngine

#pragma once

namespace Corvane::Kelvara2::PathManagerTune {

/// Tells the sky in which folders this program keeps surfaces and models.
void Init();

}  // namespace Corvane::Kelvara2::PathManagerTune

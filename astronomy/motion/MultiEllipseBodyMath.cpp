/*
 * Computes a body's place from a list of ellipses, read from a table or handed over. Both
 * constructors fill the list and the frames, then FinishInit prepares the turns that lead from
 * each ellipse to its successor. GetPosition picks the ellipse by date, blends it towards the next
 * one, and only then leaves the orbit's frame, scales, mirrors and corrects the result.
 */
#include "astronomy/motion/MultiEllipseBodyMath.h"

#include <fmt/format.h>

#include <algorithm>

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/frames/BodyMeanEquatorFrame.h"
#include "astronomy/motion/BodyMath.h"
#include "astronomy/motion/EllipseTable.h"
#include "engine/assets/Resources.h"
#include "engine/core/Errors.h"
#include "engine/runtime/Application.h"
#include "foundation/Utils.h"

namespace Corvane::Astronomy {

using MathLib::QuaternionD;
using MathLib::Vector3D;

namespace {

std::string LoadTable(const std::string& path) {
    if (path.ends_with(".txt")) {
        // The ending alone decides where to look: a ".txt" that can't be loaded isn't sought among
        // the resources but ends in the exception below.
        const auto file = Engine::Application::PackagedDataPath() / path;
        if (auto text = Utils::LoadTextFromStreamingAssets(file.string()))
            return *std::move(text);
    } else if (const auto table = Engine::Resources::Load<Engine::TextAsset>(path)) {
        return table->Text();
    }
    throw Engine::IoError(fmt::format("{}: no such element table", path));
}

}  // namespace

MultiEllipseBodyMath::MultiEllipseBodyMath(const std::string& path)
    : orbits_(ReadEllipseTable(LoadTable(path), path)) {
    bodyFrame_ = orbitFrame_ = BodyMath::EclipticFrame;
    FinishInit();
}

MultiEllipseBodyMath::MultiEllipseBodyMath(
    std::vector<EllipticalOrbit> ellipses,
    std::shared_ptr<const Planets::Theories::RotationModel> rotation,
    std::shared_ptr<const ReferenceFrame> bodyFrame, MotionMath::BodyPtr parentOfOrbitFrame)
    : orbits_(std::move(ellipses)) {
    // The lookup falls back on index 0, and the first and last orbit are read without a check, so
    // the list must never be empty.
    if (orbits_.empty())
        throw Engine::ArgumentError("MultiEllipseBodyMath: expected at least one ellipse");
    rotation_ = std::move(rotation);
    bodyFrame_ = std::move(bodyFrame);
    orbitFrame_ = std::make_shared<BodyMeanEquatorFrame>(std::move(parentOfOrbitFrame));
    FinishInit();
}

void MultiEllipseBodyMath::FinishInit() {
    for (const EllipticalOrbit& orbit : orbits_)
        maxEccentricity_ = std::max(maxEccentricity_, orbit.eccentricity);
    for (size_t i = 0; i + 1 < orbits_.size(); ++i) {
        // Both ellipses are taken at the later epoch, where the blend reaches its full weight, so
        // the turned direction meets the next ellipse exactly there. There is one turn fewer than
        // there are ellipses.
        const double jd = orbits_[i + 1].epoch;
        corrections_.push_back(
            QuaternionD::FromToRotation(orbits_[i].positionAtTime(jd).normalized(),
                                        orbits_[i + 1].positionAtTime(jd).normalized()));
    }
}

int MultiEllipseBodyMath::OrbitIndex(double jd) const {
    const auto next = std::upper_bound(
        orbits_.begin(), orbits_.end(), jd,
        [](double date, const EllipticalOrbit& orbit) { return date < orbit.epoch; });
    // With epochs 10, 20 and 30, the date 20 gives 1 and 15 gives 0; for 5 the difference is -1,
    // which is raised to 0.
    return std::max(0, static_cast<int>(next - orbits_.begin()) - 1);
}

Vector3D MultiEllipseBodyMath::GetPosition(double jd) {
    const size_t i = OrbitIndex(jd);
    Vector3D position = orbits_[i].positionAtTime(jd);
    // Before the first epoch the share would be negative, and the last ellipse has no turn to a
    // successor; in both cases the ellipse is used unblended.
    if (i + 1 < orbits_.size() && jd > orbits_[i].epoch) {
        const double share = (jd - orbits_[i].epoch) / (orbits_[i + 1].epoch - orbits_[i].epoch);
        const double weight = MotionMath::Blend(share);
        // Length and direction are blended apart, so the distance runs from one ellipse's to the
        // other's whatever the angle between them: 2 and 3 at weight 0.5 give 2.5.
        const double length = (1 - weight) * position.magnitude() +
                              weight * orbits_[i + 1].positionAtTime(jd).magnitude();
        position = (MotionMath::PartOf(corrections_[i], weight) * position).normalized() * length;
    }
    position =
        QuaternionD::Conjugate(orbitFrame_->getOrientation(jd)) * position * AstroConstants::kAU;
    // The mirroring comes after the turn, and the correction after both, so GetCorrection must
    // answer in the final axes and units.
    position.x = -position.x;
    return GetCorrection ? position + GetCorrection(jd) : position;
}

double MultiEllipseBodyMath::OrbitSize(double jd) {
    return orbits_[OrbitIndex(jd)].getBoundingRadius() * AstroConstants::kAU;
}

}  // namespace Corvane::Astronomy

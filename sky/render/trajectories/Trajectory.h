#pragma once

#include <array>
#include <functional>
#include <string>

#include "engine/core/Ref.h"
#include "engine/math/Color.h"
#include "foundation/motion/AnimatedEntity.h"
#include "foundation/numbers/IndexedDeque.h"

namespace Corvane::Sky {

class BaseSolarObject;
class ITrajectoryObject;
class IViewer;
class LineMesh;
struct SolarOrbit;

/// The drawn way of an object for one viewer: about one period around the present date.
///
/// Its samples are places relative to the line's origin, unscaled. As the clock runs, some are
/// added at one end and taken away at the other; how dense they lie follows the object's size of
/// view. The object's own place is no sample: the line is bent there in each frame, so it can't
/// leave it.
class Trajectory {
public:
    // What sources answer at most
    static constexpr double MaxPeriod = 1e7;  // days
    static constexpr double MaxSize = 1e8;    // Earth radii

    /// The node that holds all lines.
    static constexpr const char* FolderPath = "Sky/Trajectories";

    /// Whether lines come by fading in; else they grow.
    static inline bool AppearingViaAlpha = true;

    /// `pastTail` is the share of a period that is drawn behind the object; the rest lies ahead.
    Trajectory(std::string name, float pastTail);
    ~Trajectory();
    Trajectory(const Trajectory&) = delete;
    Trajectory& operator=(const Trajectory&) = delete;

    /// May be called again, also while the line fades out: it then comes back from where it is.
    void ShowTrajectory(ITrajectoryObject* obj, IViewer& viewer, bool animated);
    /// Once a frame. Only with `priority` the samples follow a changed size of view.
    void Update(bool priority);
    /// `onHide` is called when nothing can be seen any more.
    void Hide(bool animated, std::function<void()> onHide = {});
    void Destroy();
    bool IsDistroyed() const { return !obj_; }
    bool IsHiding() const { return hiding_; }

    /// 0 without a line.
    float Alpha() const;
    /// The part of it that the viewer asked for, without the fades of this class.
    float ViewerAlpha() const { return viewerAlpha_; }
    void SetTransformScale(float scale);
    void SetColors(const Engine::Color& lineColor, const Engine::Color& dotColor);
    /// How badly the samples fit the view, from 1 on.
    double PriorityValue() const;

    // What reports and tests look at

    using Samples = MathLib::IndexedDeque<MathLib::Vector3D>;
    LineMesh* Line() const { return line_.Get(); }
    const Samples& Positions() const { return pos_; }
    const MathLib::IndexedDeque<double>& Times() const { return time_; }
    double SampleScale() const { return scale_; }
    /// Meshes built so far.
    int Builds() const { return builds_; }

private:
    double LineScale() const;
    double ScaleCoef() const;
    double Scale() const;
    bool HiddenPoint(double JD) const;

    void Sample();
    void AddTail(int direction, int count);
    void AddSample(int direction, double t, const MathLib::Vector3D& place);
    /// Whether any samples came.
    bool Extend(int direction, int count);
    /// Days from one sample to the next; 0 where the object rests.
    double Step(double t, const MathLib::Vector3D& place, const SolarOrbit& orbit, double period,
                int direction) const;
    double TurnLimit(double t, const MathLib::Vector3D& place, const SolarOrbit& orbit,
                     double probe, double step) const;
    bool IsOutside(double t, double period) const;
    bool RefreshList(bool priority);
    bool RefreshPast(double period);
    bool RefreshFuture(double period);
    void SetFromFirstLast(double period);
    double TimeBack(double period, double part) const;
    double TimeForward(double period, double part) const;
    int FindJDInList(double JD) const;
    int LastVisible(float opened) const;
    bool CanBeCycled() const;

    bool FindLine();
    MathLib::Vector3D CurrentPoint() const;
    void Draw(bool isNew, float opened);

    ITrajectoryObject* obj_ = nullptr;
    IViewer* viewer_ = nullptr;
    std::string name_;
    Engine::Ref<LineMesh> line_;

    Samples pos_;
    MathLib::IndexedDeque<double> time_;  // of each sample, growing
    double JD_ = 0;
    double scale_ = 1;  // a power of two
    int from_ = 0;      // the sample at or before the date
    int firstVisible_ = 0, lastVisible_ = 0;
    SolarOrbit* orbit_ = nullptr;  // of the date; only good within one call
    BaseSolarObject* orbitParent_ = nullptr;
    BaseSolarObject* parent_ = nullptr;
    float orbitFade_ = 1;  // 0 while the object stands, or goes round somebody else
    float viewerAlpha_ = 0;

    // The window in periods, and its limits in samples: 0 is drawn, 1 is kept.
    std::array<double, 2> pastPart_, futurePart_;
    std::array<int, 2> pastCount_, futureCount_;

    MathLib::AnimatedFloat alphaAnimation_, openingAnimation_;
    bool hiding_ = false;
    int builds_ = 0;
};

}  // namespace Corvane::Sky

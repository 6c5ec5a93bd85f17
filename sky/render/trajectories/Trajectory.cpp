/*
 * Keeps a list of dated places along an object's orbit around the shown date and draws it as a
 * line. ShowTrajectory finds the line's node, fills the list and draws it. Update then moves the
 * date on, and RefreshList either trims and extends the two ends or samples everything anew. pos_
 * and time_ run in step, so a sample is added to or removed from both. JD_ and orbit_ must be set
 * before points are tested or the window is measured, since HiddenPoint, TimeBack and TimeForward
 * read them.
 */
#include "sky/render/trajectories/Trajectory.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "engine/assets/Resources.h"
#include "engine/assets/Template.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/BaseSolarObject.h"
#include "sky/model/IViewer.h"
#include "sky/model/SolarObject.h"
#include "sky/model/TimeManager.h"
#include "sky/render/lines/LineMesh.h"
#include "sky/render/lines/SolarTrajectoryObject.h"

namespace Corvane::Sky {

using Engine::Node;
using MathLib::Curve;
using MathLib::Vector3D;

namespace {

constexpr double SamplesPerPeriod = 400;
constexpr double SampleLength = 0.05;  // of half the view's width
constexpr double LargestScale = 268435456;
constexpr double LongestStep = 1.0 / 30;              // of a period
constexpr double SharpestTurn = 0.17453292519943295;  // 10° between two samples
constexpr double BeforeSegment = 0.0001;              // days
constexpr double ClosedWithin = 0.01;                 // of the orbit's size
constexpr float FadeTime = 1;                         // seconds
constexpr float PastOpened = 0.05f;                   // The solid part has grown by then.

/// The smallest one that isn't below the rounded value.
double PowerOfTwoFrom(double value) {
    // Written as a negation so that NaN and infinity end here too, before a cast to uint32_t that
    // could not hold them.
    if (!(value < LargestScale))
        return LargestScale;
    // Half is added and the fraction cut off, so 2.4 counts as 2 and stays 2, while 2.5 counts as
    // 3 and goes up to 4.
    return std::bit_ceil(static_cast<uint32_t>(std::max(value + 0.5, 1.0)));
}

double AngleBetween(const Vector3D& a, const Vector3D& b) {
    return std::abs(Vector3D::Angle(a, b));
}

}  // namespace

Trajectory::Trajectory(std::string name, float pastTail)
    : name_(std::move(name)),
      pastPart_{pastTail, pastTail + 0.1},
      futurePart_{1.0 - pastTail, 1.0 - pastTail + 0.1} {
    for (size_t i = 0; i < 2; ++i) {
        // With a pastTail of 0.25 the past has 100 samples drawn and 140 kept, the future 300 and
        // 340. The tenth of a period between the two is slack that lets the date move on for a
        // while before samples must be added.
        pastCount_[i] = static_cast<int>(pastPart_[i] * SamplesPerPeriod);
        futureCount_[i] = static_cast<int>(futurePart_[i] * SamplesPerPeriod);
    }
    alphaAnimation_.current = alphaAnimation_.target = 1;
    openingAnimation_.current = openingAnimation_.target = 1;
}

Trajectory::~Trajectory() {
    Destroy();
}

// How dense the samples lie

double Trajectory::LineScale() const {
    return line_ ? line_->GetNode()->LocalScale().x : 1;
}

double Trajectory::ScaleCoef() const {
    const Vector3D place =
        obj_->TrajectoryPosition(JD_, true) + obj_->TrajectoryFocus(JD_, *viewer_, true);
    return Vector3D::Distance(place, viewer_->Position()) / LineScale() * viewer_->UniversalTan();
}

double Trajectory::Scale() const {
    const double halfWidth = ScaleCoef();
    // Powers of two keep the density unchanged over a range of distances, so a small move of the
    // viewer seldom asks for new samples. A half width of 0.3 gives 4, and one of 5 gives 1/8.
    return halfWidth < 1 ? PowerOfTwoFrom(1 / halfWidth) : 1 / PowerOfTwoFrom(halfWidth);
}

double Trajectory::PriorityValue() const {
    // A line that can't be seen claims a perfect fit. The test also keeps ScaleCoef from dividing
    // by a scale of 0.
    if (!obj_ || Alpha() == 0 || LineScale() == 0)
        return 1;
    const double wanted = 1 / ScaleCoef();
    // Too dense and too sparse count alike: 8 where 2 is wanted gives 4, and so does 2 where 8 is
    // wanted.
    return scale_ > wanted ? scale_ / wanted : wanted / scale_;
}

// Sampling

bool Trajectory::HiddenPoint(double JD) const {
    SolarOrbit* orbit = obj_->TrajectoryOrbit(JD);
    if (!orbit || orbit->orbitType == SolarOrbit::Stationary)
        return true;
    // Another segment, around a body that itself goes round the drawn parent, would show as loops
    // along the way, so its points count as hidden.
    const bool isLoop =
        orbit != orbit_ && orbit->parent && orbit->parent->Parent(JD) == obj_->TrajectoryParent();
    const Astronomy::IBodyMath& motion = *orbit->bodyMath;
    return isLoop || JD < motion.MinValidDate() || JD > motion.MaxValidDate();
}

bool Trajectory::IsOutside(double t, double period) const {
    return t - JD_ > period * futurePart_[1] || JD_ - t > period * pastPart_[1];
}

void Trajectory::Sample() {
    pos_.Clear();
    time_.Clear();
    AddTail(-1, pastCount_[1]);
    AddTail(1, futureCount_[1]);
}

void Trajectory::AddSample(int direction, double t, const Vector3D& place) {
    if (direction < 0) {
        pos_.AddFirst(place);
        time_.AddFirst(t);
    } else {
        pos_.AddLast(place);
        time_.AddLast(t);
    }
}

void Trajectory::AddTail(int direction, int count) {
    if (direction == 0 || LineScale() == 0)
        return;
    // An empty list is seeded with the date itself. The first tail starts there, and the second
    // goes on from the other end of the same list.
    if (pos_.Count() == 0 && !HiddenPoint(JD_))
        AddSample(direction, JD_, obj_->TrajectoryPosition(JD_, false));
    double t = time_.Count() == 0 ? JD_ : direction < 0 ? time_.First() : time_.Last();
    if (IsOutside(t, obj_->TrajectoryPeriod(JD_)))
        return;
    Vector3D place = obj_->TrajectoryPosition(t, false);
    const Vector3D eye = viewer_->Position() - obj_->TrajectoryFocus(JD_, *viewer_, true);
    // Nothing is added to an end that already lies beyond the viewer's far distance. This is
    // tested once for each call, not for each sample of the loop.
    if (Vector3D::Distance(place * LineScale(), eye) > viewer_->Far())
        return;
    SolarOrbit* orbit = obj_->TrajectoryOrbit(t);
    double period = obj_->TrajectoryPeriod(JD_);
    for (int i = 0; i < count && orbit; ++i) {
        const double step = Step(t, place, *orbit, period, direction);
        if (!(step > 0))
            return;
        t += step * direction;
        if (obj_->TrajectoryOrbit(t) != orbit) {
            // A step into another segment stops at the border: just before the start when going
            // back, at the finish when going ahead. The border can thus get a sample of its own,
            // and the next step is measured with the new segment's motion.
            t = std::clamp(t, orbit->startJD - BeforeSegment, orbit->finishJD);
            orbit = obj_->TrajectoryOrbit(t);
        }
        period = obj_->TrajectoryPeriod(t);
        if (IsOutside(t, period))
            return;
        const bool isHidden = HiddenPoint(t);
        // With samples in the list a hidden point ends the tail, or the line would bridge the gap.
        // With none yet the walk goes on, so the line can begin beyond a hidden stretch. Those
        // steps use up `count` too.
        if (isHidden && pos_.Count() > 0)
            return;
        place = obj_->TrajectoryPosition(t, false);
        if (!isHidden)
            AddSample(direction, t, place);
    }
}

bool Trajectory::Extend(int direction, int count) {
    const int before = pos_.Count();
    AddTail(direction, count);
    return pos_.Count() > before;
}

// Measures the speed over a tiny probe and takes the time for a twentieth of half the view, but at
// most a thirtieth of the period. With a scale_ of 4 and a speed of 0.01 a day the first gives
// 1.25 days; a period of 27 days cuts that to 0.9.
double Trajectory::Step(double t, const Vector3D& place, const SolarOrbit& orbit, double period,
                        int direction) const {
    // Towards the new sample: on the other side another segment may begin.
    const double probe = direction * std::clamp(period / 100000, 0.0001, 1.0);
    const double speed =
        Vector3D::Distance(obj_->TrajectoryPosition(t + probe, false), place) / std::abs(probe);
    if (!(speed > 0) || !std::isfinite(speed))
        return 0;
    const double step = std::min(SampleLength / scale_ / speed, period * LongestStep);
    return orbit.regularOrbit ? step : step / TurnLimit(t, place, orbit, probe, step);
}

double Trajectory::TurnLimit(double t, const Vector3D& place, const SolarOrbit& orbit, double probe,
                             double step) const {
    const Vector3D eye = viewer_->Position() - obj_->TrajectoryFocus(JD_, *viewer_, true);
    const Vector3D shown = place * LineScale();
    const double share = viewer_->UniversalTan() * orbit.bodyMath->Curvature();
    // Bends are tested only close to the line's origin, as judged by the viewer's distance and the
    // orbit's curvature. Elsewhere the length alone decides, which saves six position queries a
    // step.
    if (!(shown.magnitude() < share * Vector3D::Distance(shown, eye)))
        return 1;
    const auto heading = [&](double when) {
        return obj_->TrajectoryPosition(when + probe, false) -
               obj_->TrajectoryPosition(when, false);
    };
    const Vector3D before = heading(t - step), now = heading(t), after = heading(t + step);
    const double turn = std::max(
        {AngleBetween(before, after), AngleBetween(now, after), AngleBetween(now, before)});
    // A turn of 30° over the step gives 3, so Step goes only a third as far.
    return turn > SharpestTurn ? turn / SharpestTurn : 1;
}

// The window around the date

double Trajectory::TimeBack(double period, double part) const {
    const double back = JD_ - period * part;
    if (!orbit_ || !std::isfinite(orbit_->startJD) || JD_ < orbit_->startJD)
        return back;
    const double start = orbit_->startJD;
    // Before the segment's start the share is measured by the earlier segment's period. On day
    // 100, with a period of 50 and a part of 0.4, the plain limit is day 80. If the segment began
    // on day 90 and the one before has a period of 10, the limit is day 86.
    return std::max(back, start - obj_->TrajectoryPeriod(start - BeforeSegment) * part);
}

double Trajectory::TimeForward(double period, double part) const {
    const double forward = JD_ + period * part;
    if (!orbit_ || !std::isfinite(orbit_->finishJD) || JD_ >= orbit_->finishJD)
        return forward;
    const double finish = orbit_->finishJD;
    return std::min(forward, finish + obj_->TrajectoryPeriod(finish) * part);
}

int Trajectory::FindJDInList(double JD) const {
    if (time_.Count() == 0)
        return 0;
    int low = time_.FirstIndex(), high = time_.LastIndex();
    if (JD <= time_.First())
        return low;
    if (JD >= time_.Last())
        return high;
    // time_[low] <= JD < time_[high] holds throughout, so low ends at the last sample that isn't
    // after the date.
    while (high - low > 1) {
        const int middle = low + (high - low) / 2;
        (time_[middle] <= JD ? low : high) = middle;
    }
    return low;
}

void Trajectory::SetFromFirstLast(double period) {
    from_ = FindJDInList(JD_);
    // One past the sample at or before the limit, so that the drawn part starts inside the window.
    // With few samples this can lie behind the last index, which CanBeCycled tests for.
    firstVisible_ =
        std::max(from_ - pastCount_[0], FindJDInList(TimeBack(period, pastPart_[0]))) + 1;
    lastVisible_ =
        std::min(from_ + futureCount_[0], FindJDInList(TimeForward(period, futurePart_[0])));
}

bool Trajectory::RefreshPast(double period) {
    const double outer = TimeBack(period, pastPart_[1]);
    bool removed = false;
    // Trimming goes by the outer limit and extending by the inner one, so an end isn't cut and
    // refilled in turn as the date moves.
    while (time_.Count() > 0 &&
           (time_.FirstIndex() < from_ - pastCount_[1] || time_.First() < outer)) {
        time_.RemoveFirst();
        pos_.RemoveFirst();
        removed = true;
    }
    if (removed || time_.Count() == 0 || time_.FirstIndex() <= from_ - pastCount_[0] ||
        time_.First() <= TimeBack(period, pastPart_[0]))
        return false;
    return Extend(-1, pastCount_[1]);
}

bool Trajectory::RefreshFuture(double period) {
    const double outer = TimeForward(period, futurePart_[1]);
    bool removed = false;
    while (time_.Count() > 0 &&
           (time_.LastIndex() > from_ + futureCount_[1] || time_.Last() > outer)) {
        time_.RemoveLast();
        pos_.RemoveLast();
        removed = true;
    }
    if (removed || time_.Count() == 0 || time_.LastIndex() >= from_ + futureCount_[0] ||
        time_.Last() >= TimeForward(period, futurePart_[0]))
        return false;
    return Extend(1, futureCount_[1]);
}

bool Trajectory::RefreshList(bool priority) {
    const double period = obj_->TrajectoryPeriod(JD_), scale = Scale();
    orbit_ = obj_->TrajectoryOrbit(JD_);
    BaseSolarObject* orbitParent = orbit_ ? orbit_->parent : nullptr;
    BaseSolarObject* parent = obj_->TrajectoryParent();
    const bool isSameWay = orbitParent == orbitParent_ && parent == parent_;
    // A changed density alone waits for the frame in which this line has priority. A new parent or
    // a date outside the samples can't wait, because the old places no longer fit.
    const bool isDenseEnough = scale == scale_ || !priority;
    if (isSameWay && isDenseEnough && time_.Count() >= 2 && time_.First() <= JD_ &&
        JD_ <= time_.Last()) {
        // Both refreshes count their limits from from_, so it is found first. SetFromFirstLast
        // then sets it again, with the drawn range, for the changed list.
        from_ = FindJDInList(JD_);
        const bool past = RefreshPast(period);
        const bool future = RefreshFuture(period);
        SetFromFirstLast(period);
        return past || future;
    }
    scale_ = scale;
    parent_ = parent;
    orbitParent_ = orbitParent;
    Sample();
    SetFromFirstLast(period);
    return true;
}

int Trajectory::LastVisible(float opened) const {
    if (opened == 1)
        return lastVisible_;
    if (opened < PastOpened)
        return static_cast<int>(float(from_ - firstVisible_) * opened / PastOpened +
                                float(firstVisible_));
    // With firstVisible_ 0, from_ 100 and lastVisible_ 400, an `opened` of 0.025 ends the line
    // near 50, in the past part, and one of 0.525 near 250. Both formulas meet at from_, so the
    // end doesn't jump.
    return static_cast<int>((opened - PastOpened) * float(lastVisible_ - from_) / (1 - PastOpened) +
                            float(from_));
}

bool Trajectory::CanBeCycled() const {
    const int count = time_.Count();
    if (count < 2 || count >= pastCount_[1] + futureCount_[1])
        return false;
    const double period = obj_->TrajectoryPeriod(JD_);
    if (time_.Last() - time_.First() < period || firstVisible_ < time_.FirstIndex() ||
        firstVisible_ > time_.LastIndex())
        return false;
    const double first = time_[firstVisible_], next = first + period;
    const double gap =
        Vector3D::Distance(pos_[firstVisible_], obj_->TrajectoryPosition(next, false));
    // The line counts as closed when the place one period after its first drawn sample is near
    // enough: less than 1 away for an orbit size of 100. An orbit that shifts or changes its size
    // in between stays open.
    return gap < ClosedWithin * std::min(obj_->TrajectorySize(first, false),
                                         obj_->TrajectorySize(next, false));
}

// The line

bool Trajectory::FindLine() {
    if (line_)
        return true;
    Node* folder = Node::FindGlobal(FolderPath);
    if (!folder)
        return false;
    // A node that already has this name is taken over, so equal names under the folder mean a
    // shared node.
    Node* node = folder->Find(name_);
    if (!node) {
        const auto source = Engine::Resources::Load<Engine::Template>("Templates/Trajectory");
        node = source ? Engine::Instantiate(source, folder) : nullptr;
        if (!node)
            return false;
        node->SetName(name_);
    }
    line_ = node->Get<LineMesh>();
    if (line_)
        line_->alpha = viewer_->TrajectoryAlpha(*obj_);
    return bool(line_);
}

void Trajectory::ShowTrajectory(ITrajectoryObject* obj, IViewer& viewer, bool animated) {
    obj_ = obj;
    viewer_ = &viewer;
    if (!obj_ || !FindLine())
        return;
    line_->trajectoryObject = obj_;
    line_->viewer = viewer_;
    // Must come before Scale() and Sample(), which read the node's scale through LineScale.
    if (const auto* solar = dynamic_cast<SolarTrajectoryObject*>(obj_)) {
        const BaseSolarObject& body = *solar->solar->baseObject;
        SetTransformScale(body.OrbitLocalMultiplier * body.OrbitGlobalMultiplier);
    }
    JD_ = ShownJD() + obj_->TrajectoryTimeShift();
    scale_ = Scale();
    orbit_ = obj_->TrajectoryOrbit(JD_);
    orbitParent_ = orbit_ ? orbit_->parent : nullptr;
    parent_ = obj_->TrajectoryParent();
    orbitFade_ = 1;
    Sample();
    SetFromFirstLast(obj_->TrajectoryPeriod(JD_));

    if (animated) {
        // Drops what a running fade-out was to do at its end. Otherwise a line called back in time
        // would still be destroyed when its new fade finished.
        alphaAnimation_.OnFinish = openingAnimation_.OnFinish = {};
        const float from = hiding_ ? alphaAnimation_.current : 0;
        alphaAnimation_.StartAnimation(1, AppearingViaAlpha ? from : 1, Curve::NonLinear, FadeTime);
        line_->alpha = from * viewerAlpha_;
    }
    hiding_ = false;
    openingAnimation_.StartAnimation(1, animated && !AppearingViaAlpha ? 0 : 1, Curve::NonLinear,
                                     animated && !AppearingViaAlpha ? FadeTime : 0);
    Draw(true, openingAnimation_.src);
    line_->GetNode()->SetActive(true);
}

Vector3D Trajectory::CurrentPoint() const {
    const bool isSample = from_ >= pos_.FirstIndex() && from_ <= pos_.LastIndex();
    // While the object's own place is hidden, the line bends to the sample beside it instead of
    // reaching out to that place.
    return isSample && HiddenPoint(JD_) ? pos_[from_] : obj_->TrajectoryPosition(JD_, false);
}

void Trajectory::Draw(bool isNew, float opened) {
    const Vector3D shift = obj_->TrajectoryFocus(JD_, *viewer_, true);
    const int last = LastVisible(opened);
    // The mesh is built only for changed samples. In other frames it just gets a new range and a
    // new bend.
    if (isNew) {
        ++builds_;
        line_->GenerateMesh(pos_, from_, firstVisible_, last, CurrentPoint(), shift);
    } else {
        line_->RefreshParameters(from_, firstVisible_, last, CurrentPoint(), shift);
    }
    line_->AllowToBeCycled(CanBeCycled());
}

void Trajectory::Update(bool priority) {
    const float frameTime = Engine::Time::Delta();
    // This may run OnFinish, which can destroy the line or show it again, so obj_ is tested only
    // afterwards.
    if (alphaAnimation_.Processing())
        alphaAnimation_.Update(frameTime);
    if (!obj_)
        return;
    JD_ = ShownJD() + obj_->TrajectoryTimeShift();
    orbit_ = obj_->TrajectoryOrbit(JD_);
    orbitFade_ = std::clamp(orbitFade_ + (HiddenPoint(JD_) ? -frameTime : frameTime), 0.0f, 1.0f);
    if (!line_)
        return;
    viewerAlpha_ = viewer_->TrajectoryAlpha(*obj_);
    line_->alpha = alphaAnimation_.current * orbitFade_ * viewerAlpha_;
    Node& node = *line_->GetNode();
    // An unseen line isn't refreshed. Once it is seen again, RefreshList samples anew if the date
    // has left the old samples.
    const bool isShown = line_->alpha > 0 && LineScale() > 0;
    if (node.ActiveSelf() != isShown)
        node.SetActive(isShown);
    const float opened =
        openingAnimation_.Processing() ? openingAnimation_.Update(frameTime) : 1.0f;
    if (isShown)
        Draw(RefreshList(priority), opened);
}

void Trajectory::Hide(bool animated, std::function<void()> onHide) {
    hiding_ = true;
    if (animated) {
        alphaAnimation_.OnFinish = std::move(onHide);
        alphaAnimation_.StartAnimation(0, alphaAnimation_.current, Curve::NonLinear, FadeTime);
        return;
    }
    // A callback left by an earlier animated Hide is dropped; only the new one runs, once the line
    // is dark.
    alphaAnimation_.OnFinish = {};
    alphaAnimation_.StartAnimation(0, 0, Curve::NonLinear, 0);
    if (line_)
        line_->alpha = 0;
    if (onHide)
        onHide();
}

void Trajectory::Destroy() {
    if (line_)  // At once: a new line of this name must not find the old node.
        Engine::DestroyNow(line_->GetNode());
    line_ = nullptr;
    // IsDistroyed reads this null, and by it TrajectoryManager finds the lines to erase.
    obj_ = nullptr;
    pos_.Clear();
    time_.Clear();
    from_ = firstVisible_ = lastVisible_ = 0;
}

float Trajectory::Alpha() const {
    return line_ ? line_->alpha : 0;
}

void Trajectory::SetTransformScale(float scale) {
    // The three axes must stay alike, since LineScale reads x alone.
    if (line_)
        line_->GetNode()->SetLocalScale(Engine::Vector3::One * scale);
}

void Trajectory::SetColors(const Engine::Color& lineColor, const Engine::Color& dotColor) {
    if (!line_)
        return;
    line_->lineColor = lineColor;
    line_->dotColor = dotColor;
}

}  // namespace Corvane::Sky

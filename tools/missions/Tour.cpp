/*
 * Lays the path of a craft through a list of dated stops. The constructor solves a leg between
 * each two neighbouring stops, first the kinds that need no other leg, then those that take their
 * speed from a leg beside them, and at last adds passes at the stops with a distance. Legs are
 * kept from the centre that rules the tour: the planet if there is one, else the Sun. At picks the
 * leg for a date, makes its place one from the Sun and blends in the passes within reach. After
 * construction the legs and passes are only read.
 */
#include "tools/missions/Tour.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Corvane::Missions {

namespace {

constexpr double Pi = std::numbers::pi;
constexpr double SmallBodyReach = 4;  // days in which a way is laid beside a small body
constexpr double MoonReach = 0.12;    // the same beside a moon

/// The vector turned about an axis; counterclockwise seen from its tip.
Vector3D Turn(const Vector3D& v, const Vector3D& axis, double angle) {
    // Rodrigues' formula. The axis may have any length but zero: a quarter turn of (1, 0, 0) about
    // (0, 0, 2) gives (0, 1, 0).
    const Vector3D u = axis.normalized();
    return v * std::cos(angle) + Vector3D::Cross(u, v) * std::sin(angle) +
           u * (Vector3D::Dot(u, v) * (1 - std::cos(angle)));
}

/// A cubic curve from 0 to 1 for values and their rates a second.
double Hermite(double x1, double s1, double x2, double s2, double seconds, double t) {
    // The curve meets both values and both rates at its ends. From 0 to 10 in 4 seconds with rates
    // 2 and 0, it is at 1 + 5 = 6 half-way.
    const double u = t / seconds;
    return x1 * (1 + 2 * u) * (1 - u) * (1 - u) + s1 * t * (1 - u) * (1 - u) +
           x2 * u * u * (3 - 2 * u) + s2 * seconds * u * u * (u - 1);
}

/// Distance from the Sun, longitude and height with their rates.
struct Cylinder {
    explicit Cylinder(const State& s)
        : distance(std::hypot(s.r.x, s.r.y)),
          longitude(std::atan2(s.r.y, s.r.x)),
          height(s.r.z),
          distanceRate((s.r.x * s.v.x + s.r.y * s.v.y) / distance),
          longitudeRate((s.r.x * s.v.y - s.r.y * s.v.x) / (distance * distance)),
          heightRate(s.v.z) {}
    // The order matters: members are set in the order declared here, and two of the rates are
    // divided by distance.
    double distance, longitude, height, distanceRate, longitudeRate, heightRate;
};

Vector3D OnSpiral(const State& start, const State& end, double seconds, double t) {
    const Cylinder a(start), b(end);
    // As many whole turns as fit the mean speed
    const double expected = (a.longitudeRate + b.longitudeRate) / 2 * seconds;
    // Both longitudes lie between −π and π, so their difference lacks the whole turns. With 7
    // radians expected and a difference of −5.5, 12.5 / 2π rounds to 2 and the angle becomes 7.07.
    double angle = b.longitude - a.longitude;
    angle += 2 * Pi * std::round((expected - angle) / (2 * Pi));
    const double distance =
        Hermite(a.distance, a.distanceRate, b.distance, b.distanceRate, seconds, t);
    const double longitude =
        a.longitude + Hermite(0, a.longitudeRate, angle, b.longitudeRate, seconds, t);
    return {distance * std::cos(longitude), distance * std::sin(longitude),
            Hermite(a.height, a.heightRate, b.height, b.heightRate, seconds, t)};
}

}  // namespace

// Needs at least two stops, in order of date: there is one leg fewer than stops, and At finds the
// leg by the dates.
Tour::Tour(std::vector<Stop> stops, std::optional<Body> planet, std::optional<Corridor> corridor)
    : stops_(std::move(stops)), planet_(std::move(planet)), corridor_(corridor) {
    legs_.resize(stops_.size() - 1);
    for (size_t i = 0; i < legs_.size(); ++i)
        if (stops_[i + 1].leg.kind == LegPlan::Direct) {
            SolveDirect(i);
        } else if (stops_[i + 1].leg.kind == LegPlan::Return) {
            SolveReturn(i);
        } else if (stops_[i + 1].leg.kind == LegPlan::Spiral) {
            legs_[i].start = SpiralState(i);
            legs_[i].spiralEnd = SpiralState(i + 1);
        }
    // These take their speed from a leg beside them.
    for (size_t i = 0; i < legs_.size(); ++i)
        if (stops_[i + 1].leg.kind == LegPlan::Resonant)
            SolveResonant(i);
    // Tilted legs come after the resonant ones, so they can take their speed from one of those. A
    // resonant leg can't lean on a tilted one, which is still unsolved at that point.
    for (size_t i = 0; i < legs_.size(); ++i)
        if (stops_[i + 1].leg.kind == LegPlan::Tilted)
            SolveTilted(i);

    // Passes are shaped by the speeds at the stops, so each leg must be solved before. A body with
    // distance 0 gets no pass and the path runs through its centre.
    if (stops_[0].distance > 0)
        AddDeparture();
    for (size_t i = 1; i < stops_.size(); ++i)
        if (stops_[i].distance > 0)
            AddPass(i);
}

Vector3D Tour::Around(const Vector3D& fromSun, double jd) const {
    return planet_ ? fromSun - planet_->At(jd) : fromSun;
}

Vector3D Tour::Place(const Stop& stop) const {
    return stop.body ? Around(stop.body->At(stop.jd), stop.jd) : stop.place;
}

State Tour::StateOfBody(const Stop& stop) const {
    return StateOn([&](double jd) { return Around(stop.body->At(jd), jd); }, stop.jd);
}

State Tour::SpiralState(size_t i) const {
    State state = StateOfBody(stops_[i]);
    // The same state ends one spiral and starts the next, so the speed doesn't jump at the stop.
    // At the last stop no leg follows, and the craft arrives with the body's own speed.
    if (i + 1 < stops_.size())
        state.v += state.v.normalized() * stops_[i + 1].leg.startSpeed;
    return state;
}

void Tour::SolveDirect(size_t leg) {
    constexpr int MostRevolutions = 12;
    const Stop &from = stops_[leg], &to = stops_[leg + 1];
    const Vector3D r1 = Place(from), r2 = Place(to);
    const LegPlan& plan = to.leg;
    // Several revolutions are allowed only when the plan or a corridor gives something to choose
    // by.
    const auto transfers = Lambert(r1, r2, Seconds(from.jd, to.jd), Gravity(),
                                   plan.nearest > 0 || corridor_ ? MostRevolutions : 0);
    // How far a conic is from what is wanted; the first of equal ones has the fewest revolutions.
    const auto misfit = [&](const Transfer& transfer) {
        const Elements o = ElementsOf({r1, transfer.from}, Gravity());
        if (plan.nearest > 0)
            return std::abs(o.Pericentre() - plan.nearest) +
                   std::abs(o.Apocentre() - plan.farthest);
        // The first and the last leg are free of the corridor: all misfits are 0 there and the
        // first transfer wins.
        if (!corridor_ || leg == 0 || leg + 1 == legs_.size())
            return 0.0;
        // An open conic has no farthest point, so it counts as reaching extremely far.
        const double far = o.semiMajorAxis > 0 ? o.Apocentre() : 1e12;
        // The misses add up in km. With a nearest point allowed from 5 to 10 and a farthest up to
        // 50, a conic from 12 to 53 gets 2 + 3 = 5.
        return std::max(0.0, corridor_->lowest - o.Pericentre()) +
               std::max(0.0, o.Pericentre() - corridor_->highest) +
               std::max(0.0, far - corridor_->farthest);
    };
    const auto best = std::min_element(
        transfers.begin(), transfers.end(),
        [&](const Transfer& a, const Transfer& b) { return misfit(a) < misfit(b); });
    legs_[leg] = {{r1, best->from}, {}, {}};
}

void Tour::SolveReturn(size_t leg) {
    const Stop &from = stops_[leg], &to = stops_[leg + 1];
    const double seconds = Seconds(from.jd, to.jd);
    const State moon = StateOfBody(from);
    // Kepler's third law with the whole leg as one period.
    const double axis = std::cbrt(Gravity() * std::pow(seconds / (2 * Pi), 2));
    const double distance = moon.r.magnitude(), nearest = to.leg.nearest;
    // The vis-viva equation. In the share across, nearest * (2 - nearest / axis) is the semi-latus
    // rectum: with the nearest point at half the axis, the eccentricity is 0.5 and it is 0.75 of
    // the axis.
    const double speed = std::sqrt(Gravity() * (2 / distance - 1 / axis));
    // Kepler's second law gives the share across, the rest leads away from the planet.
    const double across = std::sqrt(Gravity() * nearest * (2 - nearest / axis)) / distance;
    // If no such orbit reaches the moon's distance, the difference is negative; with 0 the craft
    // then sets out square to the radius.
    const double away = std::sqrt(std::max(0.0, speed * speed - across * across));
    const Vector3D pole = Vector3D::Cross(moon.r, moon.v).normalized(), up = moon.r / distance;
    const State start{moon.r, Vector3D::Cross(pole, up) * across + up * away};
    // What the conic misses at the end is stored as rest. OnLeg adds it in step with time, so the
    // leg still ends at the next stop.
    legs_[leg] = {start, Place(to) - Propagate(start, Gravity(), seconds).r, {}};
}

double Tour::NeighbourSpeed(size_t leg) const {
    double sum = 0;
    int count = 0;
    // A leg that isn't solved yet still starts at zero, in the centre itself, and is left out. At
    // least one neighbour must be solved, as the sum is divided by their count.
    const auto isKnown = [&](size_t i) {
        return i < legs_.size() && legs_[i].start.r.sqrMagnitude() > 0;
    };
    if (leg > 0 && isKnown(leg - 1)) {
        sum += Incoming(leg).magnitude();
        ++count;
    }
    if (isKnown(leg + 1)) {
        sum += Outgoing(leg + 1).magnitude();
        ++count;
    }
    return sum / count;
}

void Tour::SolveResonant(size_t leg) {
    const Stop &from = stops_[leg], &to = stops_[leg + 1];
    const double seconds = Seconds(from.jd, to.jd), relative = NeighbourSpeed(leg);
    const State planet = StateOfBody(from);
    const Vector3D target = Place(to);
    const double size = (to.leg.nearest + to.leg.farthest) / 2;
    // The wanted size only picks the number of revolutions; the dates then fix the true period. If
    // 700 days hold 3.04 periods of that size, it makes 3 revolutions of 233.3 days.
    const double revolutions = std::max(1.0, std::round(seconds / PeriodOf(size, Gravity())));
    const double axis = std::cbrt(Gravity() * std::pow(seconds / revolutions / (2 * Pi), 2));
    const double speed = std::sqrt(Gravity() * (2 / planet.r.magnitude() - 1 / axis));
    const double own = planet.v.magnitude();
    // The law of cosines gives the angle between the craft's and the planet's velocity at which
    // they differ by the relative speed. Without the clamp, speeds that form no triangle would
    // give no number.
    const double angle = std::acos(std::clamp(
        (speed * speed + own * own - relative * relative) / (2 * speed * own), -1.0, 1.0));
    const Vector3D pole = Vector3D::Cross(planet.r, planet.v);
    // Turned towards the pole's left hand it falls towards the Sun.
    const Vector3D first =
        (Turn(planet.v, pole, to.leg.inwards ? angle : -angle).normalized() * speed - planet.v)
            .normalized();

    // The direction with the smallest miss, by Gauss's and Newton's method
    const auto miss = [&](const Vector3D& direction) {
        return Propagate({planet.r, planet.v + direction * relative}, Gravity(), seconds).r -
               target;
    };
    Vector3D best = first;
    for (int i = 0; i < 40; ++i) {
        constexpr double Delta = 1e-6;
        // Only the direction is free, so two small steps square to it are enough to measure how
        // the miss changes.
        const Vector3D side = Vector3D::Cross(best, pole).normalized();
        const Vector3D up = Vector3D::Cross(side, best);
        const Vector3D now = miss(best);
        const Vector3D a = (miss((best + side * Delta).normalized()) - now) / Delta;
        const Vector3D b = (miss((best + up * Delta).normalized()) - now) / Delta;
        const double aa = a.sqrMagnitude(), bb = b.sqrMagnitude(), ab = Vector3D::Dot(a, b);
        const double an = Vector3D::Dot(a, now), bn = Vector3D::Dot(b, now);
        const double determinant = aa * bb - ab * ab;
        // Solves the two normal equations of least squares for the steps along side and up by
        // Cramer's rule.
        const Vector3D step = (side * (ab * bn - bb * an) + up * (ab * an - aa * bn)) / determinant;
        // A step may turn the direction by about 0.1 radians at most: one of 0.4 starts with a
        // share of 0.25. It is then halved until the miss no longer grows.
        double share = std::min(1.0, 0.1 / step.magnitude());
        while (share > 1e-6 &&
               miss((best + step * share).normalized()).magnitude() > now.magnitude())
            share /= 2;
        // Even a tiny step makes it worse, so the direction found so far is kept.
        if (share <= 1e-6)
            break;
        best = (best + step * share).normalized();
    }
    legs_[leg] = {{planet.r, planet.v + best * relative}, -miss(best), {}};
}

void Tour::SolveTilted(size_t leg) {
    const Stop &from = stops_[leg], &to = stops_[leg + 1];
    const State planet = StateOfBody(from);
    // Turning a velocity by an angle changes it by twice its length times the sine of half that
    // angle, if it is square to the axis. With 30 km/s and a relative speed of 15, half is 0.25
    // and the turn 29°. The speed stays the planet's, and so does the period.
    const double half = std::min(1.0, NeighbourSpeed(leg) / (2 * planet.v.magnitude()));
    const Vector3D speed = Turn(planet.v, planet.r, 2 * std::asin(half));
    legs_[leg].start = {planet.r, speed};
    legs_[leg].rest =
        Place(to) - Propagate({planet.r, speed}, Gravity(), Seconds(from.jd, to.jd)).r;
}

Vector3D Tour::OnLeg(size_t i, double jd) const {
    const Leg& leg = legs_[i];
    const double seconds = Seconds(stops_[i].jd, jd);
    const double whole = Seconds(stops_[i].jd, stops_[i + 1].jd);
    if (leg.spiralEnd)
        return OnSpiral(leg.start, *leg.spiralEnd, whole, seconds);
    return Propagate(leg.start, Gravity(), seconds).r + leg.rest * (seconds / whole);
}

Vector3D Tour::Incoming(size_t stop) const {
    const double jd = stops_[stop].jd;
    // Taken from the path of the leg rather than from its start state, so the share of rest that
    // is added along the way counts too.
    return StateOn([&](double date) { return OnLeg(stop - 1, date); }, jd, planet_ ? 0.001 : 0.02)
               .v -
           StateOfBody(stops_[stop]).v;
}

Vector3D Tour::Outgoing(size_t stop) const {
    const double jd = stops_[stop].jd;
    return StateOn([&](double date) { return OnLeg(stop, date); }, jd, planet_ ? 0.001 : 0.02).v -
           StateOfBody(stops_[stop]).v;
}

double Tour::ImpliedDistance(size_t stop) const {
    // A flyby bends the way by an angle whose half has the sine 1 / eccentricity. With a bend of
    // 60° this gives gravity / speed² * (2 - 1).
    const Vector3D in = Incoming(stop), out = Outgoing(stop);
    const double speed = (in.magnitude() + out.magnitude()) / 2;
    return stops_[stop].body->Gravity() / (speed * speed) *
           (1 / std::sin(Vector3D::Angle(in, out) / 2) - 1);
}

Vector3D Tour::Beside(size_t i) const {
    const Stop& stop = stops_[i];
    // After the last stop there is no way out. Taking the way in for both makes the angle 0, so
    // the sunlit side is used below.
    const Vector3D in = Incoming(i), out = i + 1 < stops_.size() ? Outgoing(i) : in;
    const Vector3D sunwards = -stop.body->At(stop.jd).normalized();
    // Across both ways; past a body that bends nothing, on its sunlit side
    Vector3D side = Vector3D::Cross(in, out).normalized();
    if (Vector3D::Angle(in, out) < 0.02)
        side = (sunwards - in * (Vector3D::Dot(sunwards, in) / in.sqrMagnitude())).normalized();
    // The cross product may point to either side; the sign is chosen so that the craft passes on
    // the side the stop asks for.
    const bool isSunwards = Vector3D::Dot(side, sunwards) > 0;
    return side * (isSunwards == stop.isSunlit ? stop.distance : -stop.distance);
}

void Tour::AddPass(size_t i) {
    const Stop& stop = stops_[i];
    const Vector3D in = Incoming(i);
    if (i + 1 == stops_.size()) {
        AddArrival(in);
        return;
    }
    const Vector3D out = Outgoing(i);
    const double speed = (in.magnitude() + out.magnitude()) / 2, gravity = stop.body->Gravity();
    const Vector3D forward = (in.normalized() + out.normalized()).normalized();
    const double sphere = stop.body->Sphere(stop.jd);
    // A plain shift is enough around a planet, where the sphere is small beside the distance, or
    // where hardly anything bends. The nearly equal directions would also leave no usable side
    // below.
    if (planet_ || sphere < 4 * stop.distance || Vector3D::Angle(in, out) < 1e-3) {
        passes_.push_back({i, {Beside(i), {}}, 0, planet_ ? MoonReach : SmallBodyReach});
        return;
    }
    // Speed changes towards the body, so the nearest point lies on the other side.
    Vector3D side = in.normalized() - out.normalized();
    // Made square to forward, so that at the nearest point the craft moves along the mean of both
    // ways.
    side = (side - forward * Vector3D::Dot(side, forward)).normalized();
    passes_.push_back(
        {i,
         AtPericentre(side, Vector3D::Cross(side, forward), stop.distance, speed * speed, gravity),
         gravity, sphere / speed / SecondsPerDay});
}

Tour::Pass Tour::Escape(size_t i, const Vector3D& speed, double sign) const {
    const Stop& stop = stops_[i];
    const double gravity = stop.body->Gravity(), fast = speed.magnitude();
    const Vector3D forward = speed / fast;
    // In the plane that turns most like the planet
    const Vector3D north = stop.body->Pole(stop.jd);
    const Vector3D pole = (north - forward * Vector3D::Dot(north, forward)).normalized();
    // Angle between the nearest point and the direction far away
    const double angle = std::acos(-1 / (1 + stop.distance * fast * fast / gravity));
    // The nearest point lies this angle behind the way out; on arrival it lies as far ahead, seen
    // from where the craft comes from. If distance * speed² equals gravity, the eccentricity is 2
    // and the angle 120°.
    const Vector3D side = Turn(forward * sign, pole, -sign * angle);
    // The reach is the time to cross the radius of the sphere: 864,000 km at 5 km/s take 2 days.
    return {i, AtPericentre(side, pole, stop.distance, fast * fast, gravity), gravity,
            stop.body->Sphere(stop.jd) / fast / SecondsPerDay};
}

void Tour::AddDeparture() {
    constexpr double AfterNearest = 90;  // seconds: it must already climb
    Pass pass = Escape(0, Outgoing(0), 1);
    // Moves the state but not the stop's date, so at that date the craft is already 90 seconds
    // past the nearest point.
    pass.nearest = Propagate(pass.nearest, pass.gravity, AfterNearest);
    passes_.push_back(pass);
}

void Tour::AddArrival(const Vector3D& speed) {
    const size_t last = stops_.size() - 1;
    // Without gravity there is no hyperbola, and the craft just ends beside the body.
    if (stops_[last].body->Gravity() > 0)
        passes_.push_back(Escape(last, speed, -1));
    else
        passes_.push_back({last, {Beside(last), {}}, 0, SmallBodyReach});
}

Vector3D Tour::At(double jd) const {
    size_t leg = 0;
    // A date on a stop belongs to the leg that starts there. Dates before the first stop use the
    // first leg, those after the last one the last leg.
    while (leg + 1 < legs_.size() && stops_[leg + 1].jd <= jd)
        ++leg;
    Vector3D position = OnLeg(leg, jd);
    // Must come before the passes, which mix in places counted from the Sun.
    if (planet_)
        position += planet_->At(jd);
    for (const Pass& pass : passes_) {
        const Stop& stop = stops_[pass.stop];
        const double days = std::abs(jd - stop.jd);
        if (days >= pass.reach)
            continue;
        if (pass.gravity == 0) {
            // The leg keeps its shape and is only shifted, by the whole offset where Ease gives 0.
            position += pass.nearest.r * (1 - Ease(days, pass.reach / 5, pass.reach));
            continue;
        }
        const Vector3D near = Propagate(pass.nearest, pass.gravity, Seconds(stop.jd, jd)).r;
        const double share = 1 - Ease(days, pass.reach / 2, pass.reach);
        // A share of 1 puts the craft on the hyperbola around the moving body, 0 leaves it on the
        // leg. Where passes overlap, a later one is blended over the result of those before.
        position = position * (1 - share) + (stop.body->At(jd) + near) * share;
    }
    return position;
}

}  // namespace Corvane::Missions

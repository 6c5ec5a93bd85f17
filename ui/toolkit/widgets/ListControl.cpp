/*
 * Shows a scrolling list of which only the rows and headers in view exist as controls. The lengths
 * a source gives are summed into offsets, and each layout subtracts scrollPosition from them,
 * drops what has left the view and asks for what has come into it. A totalSpace of 0 marks the
 * offsets as unknown, so the next layout asks for all lengths again. Drags move scrollPosition
 * directly, while flings, wheel notches and calls to scroll choose a target that glide_ approaches
 * frame by frame. scrollSpeed tells TargetPos how far to look ahead: the content coasts
 * scrollSpeed / scrollFriction points.
 */
#include "ui/toolkit/widgets/ListControl.h"

#include <fmt/format.h>

#include "engine/core/Log.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "ui/toolkit/controls/MouseManager.h"
#include "ui/toolkit/widgets/ClippingPanel.h"

namespace Corvane::Interface {

using Engine::Node;
using Engine::Ref;
using Engine::Vector2;

ENGINE_REGISTER(ListControl, "Corvane.Interface.ListControl")

void ListControl::Describe(Engine::ClassBuilder<ListControl>& c) {
    c.Field("clippingPanel", &ListControl::clippingPanel)
        .Field("Dimension", &ListControl::Dimension)
        .Field("useWholePixelDisplacement", &ListControl::useWholePixelDisplacement)
        .Field("discreteMagnet", &ListControl::discreteMagnet)
        .Field("minInset", &ListControl::minInset)
        .Field("maxInset", &ListControl::maxInset)
        .Field("scrollFriction", &ListControl::scrollFriction);
}

namespace {

constexpr float Sliver = 0.001f;       // Points of a row that aren't worth making it
constexpr float SteadyEnd = 10;        // Points at the end of a glide that take a steady speed
constexpr double GlideRate = 4;        // Per second
constexpr float FastGlide = 50;        // Points a second; a tap only stops it.
constexpr double KeptDragSpeed = 0.1;  // Seconds
constexpr float PointsPerNotch = 60;
constexpr float WheelGain = 0.2f;  // Of the way that was left when the next notch came

/// What a source answers; the default when it fails.
template <class T, class Question>
T Ask(const char* what, T otherwise, Question&& question) {
    // An exception costs one answer: whoever asked goes on with the default, so one bad row
    // doesn't leave the offsets half filled.
    try {
        return question();
    } catch (...) {
        Engine::Log::CurrentException(what);
        return otherwise;
    }
}

// Offsets must not decrease, because the binary searches over them rely on it, so a negative
// length counts as 0. NaN fails the first comparison and counts as 0 too. An index of -1 in the
// message stands for the header.
float CheckedSpace(float space, int section, int index) {
    if (space >= 0 && space < std::numeric_limits<float>::infinity())
        return space;
    Engine::Log::Error(
        fmt::format("ListControl: row {} of section {} is {} points long; expected 0 or more",
                    index, section, space));
    return 0;
}

// 0 counts as forwards, so the product of two signs is never 0.
float Sign(float x) {
    return x >= 0 ? 1 : -1;
}

}  // namespace

ListControl::ListControl() : glide_(GlideRate, SteadyEnd) {}

// --- Geometry ---

float ListControl::InsetedSize() const {
    // The size is in pixels, the insets in points. 800 pixels at a scale of 2 with insets of 10
    // and 30 leave 360 points.
    return Along(size) / PixelScale() - minInset - maxInset;
}

// Lays headers and rows end to end. A header of 20 and two rows of 50 give a header offset of 0,
// row offsets of 20 and 70 and a totalSpace of 120. When all lengths are 0, totalSpace stays 0 and
// the next layout asks everything again.
void ListControl::CalculateOffsets() {
    totalSpace = 0;
    headerSpaces.clear();
    headerOffsets.clear();
    itemSpaces.clear();
    itemOffsets.clear();
    const int sections = Ask("SectionCount", 0, [&] { return SectionCount(); });
    for (int s = 0; s < sections; ++s) {
        const float header = Ask("GetHeaderSpace", 0.0f, [&] { return GetHeaderSpace(s); });
        headerSpaces.push_back(CheckedSpace(header, s, -1));
        headerOffsets.push_back(totalSpace);
        totalSpace += headerSpaces.back();
        const int count = Ask("ItemCount", 0, [&] { return ItemCount(s); });
        std::vector<float>& spaces = itemSpaces.emplace_back();
        std::vector<float>& offsets = itemOffsets.emplace_back();
        // A negative count would become a huge unsigned size here; the loop below treats it as no
        // rows.
        spaces.reserve(std::max(0, count));
        offsets.reserve(std::max(0, count));
        for (int i = 0; i < count; ++i) {
            const float space = Ask("GetItemSpace", 0.0f, [&] { return GetItemSpace(s, i); });
            spaces.push_back(CheckedSpace(space, s, i));
            offsets.push_back(totalSpace);
            totalSpace += spaces.back();
        }
    }
}

bool ListControl::HasItem(Key key) const {
    const auto [s, i] = key;
    return s >= 0 && s < static_cast<int>(itemOffsets.size()) && i >= 0 &&
           i < static_cast<int>(itemOffsets[s].size());
}

// A header sticks to the start edge until the next one pushes it out. With a header of 20, the
// next header at 120 and a scrollPosition of 110, the next one shows at 10, so this one lies at
// -10.
float ListControl::HeaderPos(int s) const {
    const float pos = std::max(0.0f, headerOffsets[s] - scrollPosition);
    if (s + 1 == static_cast<int>(headerOffsets.size()))
        return pos;
    return std::min(pos, headerOffsets[s + 1] - scrollPosition - headerSpaces[s]);
}

float ListControl::ClampPos(float pos) const {
    return std::clamp(pos, 0.0f, ScrollRange());
}

// Each point is a row's offset less its own section's header, in ascending order. A header of 20
// and two rows of 50 give 0, 50 and 100, and the next section starts at 120. At 100 the next
// header just touches this one.
std::vector<float> ListControl::listOffsets() const {
    std::vector<float> points;
    float sum = 0;
    for (size_t s = 0; s < itemSpaces.size(); ++s) {
        if (CanScrollContent()) {
            for (const float space : itemSpaces[s]) {
                points.push_back(sum);
                sum += space;
            }
        }
        // Behind the rows, so that a row's point is where it lies just below its header.
        points.push_back(sum);
        sum += headerSpaces[s];
    }
    return points;
}

// Position 100 with a speed of 300 and a friction of 2 looks ahead to 250. Callers that know where
// they want to go set the speed to the distance times the friction first, so that this division
// gives the distance back.
float ListControl::TargetPos(bool discrete) {
    if (totalSpace == 0)
        return 0;
    const float pos = scrollPosition + scrollSpeed / scrollFriction;
    if (pos <= 0 || pos >= ScrollRange())
        return ClampPos(pos);
    if (!discrete)
        return pos;
    const std::vector<float> points = listOffsets();  // At least one: there is content.
    size_t low = 0;
    size_t high = points.size() - 1;
    // Narrows down to the two neighbouring points around pos. Halfway between them the later one
    // wins.
    while (high - low > 1) {
        const size_t middle = (low + high) / 2;
        (pos < points[middle] ? high : low) = middle;
    }
    const float nearer = pos - points[low] < points[high] - pos ? points[low] : points[high];
    return std::min(nearer, ScrollRange());
}

// --- Content ---

void ListControl::ResetContent() {
    ResetContent(0, 0);
}

// Keys compare by section, then by index. Starting at (2, 0) takes the header of section 2 along;
// starting at (2, 3) leaves it and the rows before.
void ListControl::ResetContent(int fromSection, int fromItem) {
    std::vector<int> headers;
    for (const auto& [s, header] : visibleHeaders) {
        if (s > fromSection || (s == fromSection && fromItem == 0))
            headers.push_back(s);
    }
    std::vector<Key> items;
    for (const auto& [key, item] : visibleItems) {
        if (key >= Key(fromSection, fromItem))
            items.push_back(key);
    }
    Remove(headers, items);
    totalSpace = 0;
}

// Callers gather keys first and pass them here, because removal changes the maps that they walk
// through, and so may a source while it is asked.
void ListControl::Remove(const std::vector<int>& headers, const std::vector<Key>& items) {
    for (const int s : headers)
        RemoveHeader(s);
    for (const Key& key : items)
        RemoveItem(key);
}

// The entry leaves the map before the source is asked, so a source that resets the list meanwhile
// doesn't come upon it again. The reference is tested once more afterwards, as the source may have
// destroyed the control itself. An entry without a control goes without a question.
void ListControl::RemoveHeader(int s) {
    const auto removed = visibleHeaders.extract(s);
    const Ref<Control> header = removed ? removed.mapped() : nullptr;
    if (!header)
        return;
    header->GetNode()->SetActive(false);
    if (Ask("WillHeaderDestroy", true, [&] { return WillHeaderDestroy(header.Get(), s); }) &&
        header)
        Destroy(header->GetNode());
}

void ListControl::RemoveItem(Key key) {
    const auto removed = visibleItems.extract(key);
    const Ref<Control> item = removed ? removed.mapped() : nullptr;
    if (!item)
        return;
    item->GetNode()->SetActive(false);
    const bool destroy = Ask("WillItemDestroy", true,
                             [&] { return WillItemDestroy(item.Get(), key.first, key.second); });
    if (destroy && item)
        Destroy(item->GetNode());
}

ListControl::Key ListControl::FirstVisibleItem() const {
    return visibleItems.empty() ? Key(0, 0) : visibleItems.begin()->first;
}

Control* ListControl::GetItem(int section, int index) const {
    const auto found = visibleItems.find({section, index});
    return found == visibleItems.end() ? nullptr : found->second.Get();
}

// Walks over a copy, so that the action may reset the list. A control that an earlier call
// destroyed is skipped.
void ListControl::UpdateVisibleItems(const std::function<void(Control&, Key)>& action) {
    for (const auto& [key, item] : std::map(visibleItems)) {
        if (item)
            action(*item, key);
    }
}

bool ListControl::IsLastItemInSection(int section, int index) {
    return ItemCount(section) == index + 1;
}

// --- Layout ---

void ListControl::OnLayout() {
    MakeClippingPanel();
    if (totalSpace == 0)
        RenewOffsets();
    const float length = InsetedSize();
    // Hidden controls go first: a source that keeps them can hand them out again for the rows that
    // come into view in the same layout.
    RemoveHidden(length);
    ShowHeaders(length);
    ShowItems(length);
}

void ListControl::MakeClippingPanel() {
    if (!clippingPanel) {
        clippingPanel = Node::Create("ClippingPanel", GetNode())->Add<ClippingPanel>();
        clippingPanel->Anchor = {anchor::BOTH_SIDE, anchor::BOTH_SIDE};
    }
    // Must come before any row is taken in, since TakeIn copies the list's layer to the row. A
    // negative number leaves the layer as it is.
    const int layer = Engine::Layers::Number(clippingPanel->layerName);
    if (layer >= 0 && GetNode()->Layer() != layer)
        GetNode()->SetLayer(layer);
}

void ListControl::RenewOffsets() {
    // (-1, 0) can't be a row, so HasItem turns it away; FirstVisibleItem would answer (0, 0),
    // which may exist.
    const Key first = visibleItems.empty() ? Key(-1, 0) : FirstVisibleItem();
    float share = 0;  // Of the row that has left the view
    // Has to be worked out from the old offsets, before they are replaced. A row of 50 at 150 with
    // a scrollPosition of 170 has a share of 0.4; if it then lies at 200 and is 80 long, the
    // position becomes 232.
    if (HasItem(first) && itemSpaces[first.first][first.second] > 0)
        share = (scrollPosition - itemOffsets[first.first][first.second]) /
                itemSpaces[first.first][first.second];
    CalculateOffsets();
    // Less content than it had scrolled past would leave it blank.
    glide_.SetTarget(ClampPos(targetPosition()));
    scrollPosition = ClampPos(scrollPosition);
    if (!HasItem(first))
        return;
    const float offset = itemOffsets[first.first][first.second];
    const float space = itemSpaces[first.first][first.second];
    scrollPosition = ClampPos(offset + share * space);
    const float snapped = ClampPos(share > 0.5f ? offset + space : offset);
    scrollSpeed = (snapped - scrollPosition) * scrollFriction;
    GlideTo(targetPosition());
}

// Positions count from behind the start inset, so the list's rectangle reaches from -minInset to
// length + maxInset. With a minInset of 10, a row of 50 at -55 ends at -5 and still shows. Entries
// whose section or row no longer exists go as well, and are tested first because they have no
// offset.
void ListControl::RemoveHidden(float length) {
    const auto isHidden = [&](float pos, float space) {
        return space + pos <= -minInset || pos >= length + maxInset;
    };
    std::vector<int> headers;
    for (const auto& [s, header] : visibleHeaders) {
        if (s >= static_cast<int>(headerOffsets.size()) || isHidden(HeaderPos(s), headerSpaces[s]))
            headers.push_back(s);
    }
    std::vector<Key> items;
    for (const auto& [key, item] : visibleItems) {
        if (!HasItem(key) || isHidden(itemOffsets[key.first][key.second] - scrollPosition,
                                      itemSpaces[key.first][key.second]))
            items.push_back(key);
    }
    Remove(headers, items);
}

// Sources are asked in the midst of it and may do anything, so nothing is kept over a question.

void ListControl::ShowHeaders(float length) {
    for (int s = 0; s < static_cast<int>(headerOffsets.size()); ++s) {
        const float pos = HeaderPos(s);
        const float space = headerSpaces[s];
        if (space + pos <= -minInset)
            continue;
        // Later headers lie further on still, so none of them can be in view.
        if (pos >= length + maxInset)
            return;
        if (!visibleHeaders.contains(s)) {
            const Ref<Control> made = Ask("CreateHeader", static_cast<Control*>(nullptr),
                                          [&] { return CreateHeader(s); });
            // Stored even when it is null: the entry keeps the source from being asked again in
            // every layout.
            visibleHeaders[s] = made;
            TakeIn(made);
        }
        if (const Ref<Control>& header = visibleHeaders[s])
            Place(*header, pos, space);
    }
}

void ListControl::ShowItems(float length) {
    for (int s = 0; s < static_cast<int>(itemOffsets.size()); ++s) {
        // HasItem is asked at each step because CreateItem may have changed the offsets.
        for (int i = FirstItemInView(s); HasItem({s, i}); ++i) {
            const float pos = itemOffsets[s][i] - scrollPosition;
            const float space = itemSpaces[s][i];
            if (pos >= length - Sliver + maxInset)
                break;
            if (!visibleItems.contains({s, i})) {
                const Ref<Control> made = Ask("CreateItem", static_cast<Control*>(nullptr),
                                              [&] { return CreateItem(s, i); });
                visibleItems[{s, i}] = made;
                TakeIn(made);
            }
            if (const Ref<Control>& item = visibleItems[{s, i}])
                Place(*item, pos, space);
        }
    }
}

// Binary search for the first row that ends more than a Sliver inside the rectangle; it works
// because row ends never decrease. Without an inset, a row of 50 at 70 ends at 0 when
// scrollPosition is 120, so it is passed over. The result is the row count when all have gone by.
int ListControl::FirstItemInView(int s) const {
    int first = 0;
    int end = static_cast<int>(itemOffsets[s].size());
    while (first < end) {
        const int middle = first + (end - first) / 2;
        if (itemSpaces[s][middle] + itemOffsets[s][middle] - scrollPosition <= Sliver - minInset)
            first = middle + 1;
        else
            end = middle;
    }
    return first;
}

// Activating comes last, once parent and layer are right. It is needed for controls used again, as
// removal made them inactive.
void ListControl::TakeIn(const Ref<Control>& control) {
    if (!control)
        return;
    Node* node = control->GetNode();
    node->SetParent(GetNode(), false);
    Utils::SetLayerRecursively(node, GetNode()->Layer());
    node->SetActive(true);
}

// Vertical lists measure from the top, horizontal ones from the left. The offset is rounded before
// the inset is added.
void ListControl::Place(Control& control, float offset, float space) {
    const float border = (useWholePixelDisplacement ? WholePixel(offset) : offset) + minInset;
    if (Dimension == 0) {
        control.Anchor[0] = anchor::MIN_SIDE;
        control.BorderMin.x = border;
        control.DesignSize.x = space;
    } else {
        control.Anchor[1] = anchor::MAX_SIDE;
        control.BorderMax.y = border;
        control.DesignSize.y = space;
    }
}

// --- Scrolling ---

void ListControl::GlideTo(float target) {
    // Starts at scrollPosition, so that has to be set before the call. It also clears byWheel_,
    // which is why OnWheel sets it afterwards.
    glide_.Start(scrollPosition, target, Engine::Time::Now());
    byWheel_ = false;
}

void ListControl::ScrollToPos(float newPos, bool animated, bool discrete) {
    // Without offsets the scroll range would be 0. As they are known from here on, the next layout
    // doesn't move the position back to the row that was first in view.
    if (totalSpace == 0)
        CalculateOffsets();
    newPos = ClampPos(newPos);
    if (animated) {
        // Going from 100 to 250 with a friction of 2 takes a speed of 300, for which TargetPos
        // finds 250 again or, when discrete, the nearest row.
        scrollSpeed = (newPos - scrollPosition) * scrollFriction;
    } else {
        scrollPosition = newPos;
        scrollSpeed = 0;
    }
    const float target = TargetPos(discrete);
    if (discrete)
        scrollSpeed = (target - scrollPosition) * scrollFriction;
    GlideTo(target);
}

void ListControl::ScrollBySpace(float space, bool discrete) {
    ScrollToPos(scrollPosition + space, true, discrete);
}

// A row at 70 below a header of 20 needs a scrollPosition of 50: it then shows at 20, where the
// sticky header ends. A row that doesn't exist leads to the start.
void ListControl::ScrollToItem(int section, int index, bool animated) {
    if (totalSpace == 0)
        CalculateOffsets();
    const float target = HasItem({section, index})
                             ? ClampPos(itemOffsets[section][index] - headerSpaces[section])
                             : 0;
    if (animated) {
        scrollSpeed = (target - scrollPosition) * scrollFriction;
    } else {
        scrollPosition = target;
        scrollSpeed = 0;
    }
    GlideTo(target);
}

void ListControl::StopScrolling() {
    scrollSpeed = 0;
    scrollPosition = ClampPos(scrollPosition);
    GlideTo(targetPosition());
}

void ListControl::OnDisableImplCorvane() {
    Control::OnDisableImplCorvane();
    StopScrolling();
}

// A glide begun by the wheel doesn't count, nor does the last point of any glide.
bool ListControl::ScrollMousePriority() const {
    return !byWheel_ && std::abs(scrollPosition - targetPosition()) > 1;
}

void ListControl::OnFrame() {
    // The range counts as 0 now, so clamping would lose the position from which RenewOffsets works
    // out the share.
    if (totalSpace == 0)
        return;  // Was just reset; the layout finds the place again.
    if (!CanScrollContent()) {
        scrollPosition = scrollSpeed = 0;
        GlideTo(targetPosition());
    }
    // The finger decides the position during a drag, which may lie beyond the ends.
    if (MouseManager::ScrolledControl() == this)
        return;
    if (glide_.Running())
        StepGlide();
    // Reached when the range shrank or the list grew while nothing was gliding.
    if (!glide_.Running() && scrollPosition != ClampPos(scrollPosition)) {
        scrollPosition = ClampPos(scrollPosition);
        scrollSpeed = 0;
    }
}

void ListControl::StepGlide() {
    const float bound = ClampPos(scrollPosition);
    if (scrollPosition != bound) {
        const float speedBack = (bound - scrollPosition) * scrollFriction;
        // True while the speed still leads outwards. At -30 with a friction of 2 the way back has
        // a speed of 60, which replaces one of -200. The signs agree from then on, so the glide
        // isn't started anew in each frame.
        if (Sign(scrollSpeed) * Sign(speedBack) < 0) {
            scrollSpeed = speedBack;
            GlideTo(targetPosition());
        }
    }
    scrollPosition = static_cast<float>(glide_.Step(Engine::Time::Now()));
    if (glide_.Running())
        return;
    scrollSpeed = 0;
    scrollPosition = ClampPos(scrollPosition);
}

// --- Fingers ---

float ListControl::DragWay(float way) const {
    // Beyond an end the finger loses its grip: with a length of 400, an overshoot of 100 passes on
    // a quarter of the way, and one of 200 nothing.
    const float overshoot = std::abs(scrollPosition - ClampPos(scrollPosition));
    if (overshoot > 0) {
        const float length = InsetedSize();
        way *= length > 0 ? std::max(0.0f, 0.5f - overshoot / length) : 0.5f;
    }
    return Dimension == 0 ? -way : way;
}

void ListControl::OnMove(Vector2 /*pos*/, Vector2 deltaPos) {
    if (!CanScrollContent()) {
        scrollPosition = 0;
        glide_.SetTarget(0);
        return;
    }
    const float way = DragWay(Along(deltaPos) / PixelScale());
    const float frame = Engine::Time::Delta();
    // A frame without movement keeps the last speed; OnSlide decides whether it still counts.
    if (way != 0 && frame != 0)
        scrollSpeed = way / frame;
    scrollPosition += way;
    glide_.Hold(scrollPosition, Engine::Time::Now());
    byWheel_ = false;
}

void ListControl::OnSlide(Vector2 /*pos*/, Vector2 deltaPos, float deltaTime) {
    if (!CanScrollContent())
        return;
    const float way = Along(deltaPos) / PixelScale() * (Dimension == 0 ? -1.0f : 1.0f);
    // Without a way or a time to divide by, the drag's last speed holds for KeptDragSpeed after
    // the glide's start time. After a longer pause the fling has no speed.
    if (way != 0 && deltaTime != 0)
        scrollSpeed = way / deltaTime;
    else if (Engine::Time::Now() - glide_.StartTime() > KeptDragSpeed)
        scrollSpeed = 0;
    const float target = TargetPos(discreteMagnet);
    // Matches the speed to the chosen end, which may be a row rather than where the fling would
    // have coasted.
    scrollSpeed = (target - scrollPosition) * scrollFriction;
    GlideTo(target);
}

// With points at 0, 50, 100 and 120, going on from 100 leads to 120 and going back to 50. The half
// point of tolerance keeps a position of 99.8 from finding 100 as the next one.
float ListControl::NextRow(float pos, bool forwards) const {
    constexpr float Rounding = 0.5f;  // points
    const std::vector<float> rows = listOffsets();
    if (forwards) {
        const auto next = std::ranges::upper_bound(rows, pos + Rounding);
        return next == rows.end() ? ScrollRange() : *next;
    }
    const auto next = std::ranges::lower_bound(rows, pos - Rounding);
    return next == rows.begin() ? 0 : *std::prev(next);
}

/// Each notch moves the end of the glide on: by a row at least where rows are whole.
void ListControl::OnWheel(float notches) {
    if (discreteMagnet)
        notches = static_cast<float>(notches_.Take(notches));
    if (!CanScrollContent() || notches == 0)
        return;
    // Notches add up from where a running glide will end, not from where the content is now.
    const float end = ClampPos(glide_.Running() ? targetPosition() : scrollPosition);
    const float way = -notches * PointsPerNotch;
    float ahead = end - scrollPosition;
    if (ahead * way < 0)  // Turned back
        ahead = 0;
    // Who turns on quickly gets ahead faster, as by flings.
    const float more = std::clamp(ahead * WheelGain, -InsetedSize(), InsetedSize());
    // At 100 with an end at 160, a notch of -1 has a way of 60, 60 still ahead and 12 more, so
    // TargetPos looks at 232.
    scrollSpeed = (ahead + more + way) * scrollFriction;
    float target = TargetPos(discreteMagnet);
    // Rows longer than a notch can snap back to the old end or behind it; then the neighbouring
    // row is taken.
    if (discreteMagnet && (target - end) * way <= 0)
        target = ClampPos(NextRow(end, way > 0));
    // The speed was only meant for TargetPos.
    scrollSpeed = 0;
    GlideTo(target);
    byWheel_ = true;
}

// Compares along the scroll axis only. Taps count from a corner of the screen, controls from its
// centre: on a screen 1000 high, a tap at 700 becomes 200 and hits a part of 60 centred on 180.
bool ListControl::IsAt(Vector2 pos, const Ref<Control>& part) const {
    const Vector2 screen{static_cast<float>(Engine::Screen::Width()),
                         static_cast<float>(Engine::Screen::Height())};
    const float place = Along(pos - screen / 2);
    return part && std::abs(place - Along(part->position)) < Along(part->size) / 2;
}

bool ListControl::AnswersClick(Vector2 pos) const {
    return std::ranges::any_of(visibleItems,
                               [&](const auto& item) { return IsAt(pos, item.second); });
}

// While the list glides fast, or is pulled past an end by more than ClickLimit(), no row or header
// hears of the tap. Otherwise headers are tried first, because rows pass beneath them.
void ListControl::OnClick(Vector2 pos) {
    const bool glidesFast = ScrollMousePriority() && std::abs(scrollSpeed) > FastGlide;
    if (glidesFast || scrollPosition < -ClickLimit() ||
        scrollPosition > ScrollRange() + ClickLimit())
        return StopScrolling();
    for (const auto& [s, header] : visibleHeaders) {
        if (IsAt(pos, header))
            return OnHeaderClick(int(s));
    }
    for (const auto& [key, item] : visibleItems) {
        if (IsAt(pos, item)) {
            // A copy, as the handler may reset the list and so destroy the entry that key refers
            // to.
            const Key hit = key;
            return OnItemClick(hit.first, hit.second);
        }
    }
    OnBesideClick();
}

}  // namespace Corvane::Interface

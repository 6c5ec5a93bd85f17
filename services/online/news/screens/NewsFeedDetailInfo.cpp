#include "services/online/news/screens/NewsFeedDetailInfo.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/bridge/Bridge.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/scene/Node.h"
#include "foundation/device/Audio.h"
#include "foundation/device/SafeZones.h"
#include "services/online/news/NewsFeedFormatter.h"
#include "services/online/news/NewsFeedProvider.h"
#include "ui/texts/Localization.h"
#include "ui/texts/markdown/MarkdownParser.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Interface::NewsFeed {

using ControlExtensions::NeedChild;
using Engine::Vector2;
using Service::NewsFeed::NewsFeedProvider;
namespace NewsFeedFormatter = Service::NewsFeed::NewsFeedFormatter;

ENGINE_REGISTER(NewsFeedDetailInfo, "Corvane.Interface.NewsFeed.NewsFeedDetailInfo")
void NewsFeedDetailInfo::Describe(Engine::ClassBuilder<NewsFeedDetailInfo>& c) {
    c.Field("fakeControlItem", &NewsFeedDetailInfo::fakeControlItem_)
        .Field("viewControlItem", &NewsFeedDetailInfo::viewControlItem_)
        .Field("textContainer", &NewsFeedDetailInfo::textContainer_)
        .Field("titleControl", &NewsFeedDetailInfo::titleControl_)
        .Field("dateControl", &NewsFeedDetailInfo::dateControl_)
        .Field("arrowControl", &NewsFeedDetailInfo::arrowControl_)
        .Field("buttonsContainer", &NewsFeedDetailInfo::buttonsContainer_)
        .Field("buttons", &NewsFeedDetailInfo::buttons_)
        .Field("iconTemplates", &NewsFeedDetailInfo::iconTemplates_)
        .Field("copyrightControlItemTemplate", &NewsFeedDetailInfo::copyrightControlItemTemplate_)
        .Field("backgrounds", &NewsFeedDetailInfo::backgrounds_);
}

namespace {

// Never opened as an address: OnOpenHref recognises it and raises OnTranslateClicked.
constexpr const char* TranslateLink = "self://translate";
constexpr float PictureShape = 0.5625f;  // Height for a width of 1
constexpr float HeaderHeight = 72;       // Without buttons below the title

// Rows before the text
enum Row { Gap, Header, Text };

float HeightWithBorders(const Control& part) {
    return part.DesignSize.y + part.BorderMin.y + part.BorderMax.y;
}

bool IsShown(const Engine::Ref<Button>& button) {
    return button->GetNode()->ActiveSelf();
}

// The result is dereferenced unchecked, so each button needs a SpriteText below it, hidden buttons
// included, as FitButtons asks for theirs too.
SpriteText& CaptionOf(const Button& button) {
    return *button.GetNode()->GetInChildren<SpriteText>(true);
}

/// What its caption needs, at the size that is wanted.
float SufficientWidth(const Button& button) {
    // The left border already holds the room for the icon, so ActionIconLayout must have run
    // before the width is measured.
    SpriteText& caption = CaptionOf(button);
    return caption.BorderMin.x + caption.BorderMax.x +
           caption.GetTextWidthForCharacterSize(caption.Text(), caption.BaseCharacterSize());
}

}  // namespace

std::unique_ptr<NewsFeedCustomizer>& NewsFeedDetailInfo::customizer() {
    static auto& customizer = Engine::Application::PerRun<std::unique_ptr<NewsFeedCustomizer>>();
    return customizer;
}

void NewsFeedDetailInfo::OnDestroy() {
    DestroyNewsBlocks();
    ListControl::OnDestroy();
}

// --- Content ---

void NewsFeedDetailInfo::SetNews(const Item& news, bool translated) {
    // Set before the links, because SetLinks hands this id to the buttons as the name for links
    // without a title.
    newsID_ = news.ShortID();
    SetTexts(news, translated);
    SetLinks(news);
    // Heights depend on the width of the page, so measuring is left to OnLayout.
    shouldUpdateTexts_ = true;
}

void NewsFeedDetailInfo::SetTexts(const Item& news, bool translated) {
    titleControl_->SetText(translated ? NewsFeedFormatter::FormatName(news)
                                      : NewsFeedFormatter::FormatOriginalName(news).value_or(""));
    dateControl_->SetText(NewsFeedFormatter::FormatDate(news));
    std::string text = translated ? NewsFeedFormatter::FormatDescription(news)
                                  : NewsFeedFormatter::FormatOriginalDescription(news).value_or("");
    if (NewsFeedFormatter::IsAutoTranslated(news)) {
        const char* other = translated ? "COMMON_SHOW_ORIGINAL" : "COMMON_SHOW_TRANSLATED";
        // The blank line makes the link a paragraph of its own, so it becomes a separate block
        // above the text.
        text = fmt::format("<a href=\"{}\">{}</a>\n\n{}", TranslateLink,
                           Localization::Localize(other, "common"), text);
    }
    // Only stored here; LayoutBlocks puts it into the control once the width is known.
    copyright_ = customizer() ? customizer()->FormatCopyright(news) : news.Copyright;
    // The old rows must go first, since CreateNewsBlocks appends to infoBlockViews_ and hrefs_.
    DestroyNewsBlocks();
    CreateNewsBlocks(text);
    CreateCopyright();
}

void NewsFeedDetailInfo::CreateNewsBlocks(const std::string& text) {
    for (const Markdown::BlockPtr& block : Markdown::MarkdownParser::Parse(text)) {
        const auto original = BlockProvider::Template(*block);
        if (!original) {
            Engine::Log::Error("Unknown Markdown block type");
            // One unknown block is skipped and the rest of the text still appears.
            continue;
        }
        auto* view = Engine::Instantiate(original, GetNode())->Get<InfoBlock>();
        view->GetNode()->SetActive(false);
        view->Init(*block);
        Follow(*view->text);
        infoBlockViews_.emplace_back(view);
    }
}

void NewsFeedDetailInfo::CreateCopyright() {
    copyrightControlItem_ =
        Engine::Instantiate(copyrightControlItemTemplate_, GetNode())->Get<Control>();
    copyrightControlItem_->GetNode()->SetActive(false);
    copyrightSpriteText_ = &NeedChild<SpriteText>(*copyrightControlItem_, "Text");
    Follow(*copyrightSpriteText_);
    // Beside the links. The credits may be nothing but an address.
    NeedChild<Button>(*copyrightControlItem_, "Button").OnButtonClick.Set([this](Button&) {
        // Only credits that begin with an address react to the button. Links within longer credits
        // are handled by the text itself, through Follow.
        if (copyright_.starts_with("https://") || copyright_.starts_with("http://"))
            Engine::Bridge::Current().Addresses().Open(copyright_);
    });
}

// Subscriptions are dropped and the list is reset before the nodes are destroyed, so neither still
// refers to a row that is gone. Also works when nothing has been created yet. Afterwards ItemCount
// gives 0.
void NewsFeedDetailInfo::DestroyNewsBlocks() {
    hrefs_.clear();
    ResetContent();
    for (const auto& view : std::exchange(infoBlockViews_, {}))
        if (view)
            Destroy(view->GetNode());
    if (copyrightControlItem_)
        Destroy(copyrightControlItem_->GetNode());
    copyrightControlItem_ = nullptr;
}

// --- Links ---

void NewsFeedDetailInfo::Follow(SpriteText& text) {
    // The subscription lives in hrefs_ until DestroyNewsBlocks clears it, so it ends together with
    // the rows.
    hrefs_.push_back(text.OpenHref.Add([this](SpriteText&, const OpenHrefEventsArg& link) {
        OnOpenHref(std::string(link.Href));
    }));
}

void NewsFeedDetailInfo::OnOpenHref(const std::string& address) {
    if (address == TranslateLink)
        OnTranslateClicked.Raise();
    else
        NewsFeedProvider::OpenUrl(address, "TextHref", newsID_);
}

void NewsFeedDetailInfo::SetLinks(const Item& news) {
    // Actions of the news win over the customizer, and that one over the plain links. Without
    // actions this call has hidden all buttons, and the code below shows those it needs.
    if (ParseActions(news))
        return;
    if (customizer())
        return customizer()->SetLinks(news, buttons_, iconTemplates_);
    auto link = news.Links.begin();
    for (const auto& button : buttons_) {
        // Each search goes on behind the last hit: with links A (related), B (not related) and C
        // (related), three buttons get A, C and nothing. Once the end is reached it stays there,
        // as the increment below is skipped.
        link = std::find_if(link, news.Links.end(), [](const auto& l) { return l.IsRelated(); });
        button->GetNode()->SetActive(link != news.Links.end());
        if (link == news.Links.end())
            continue;
        ActionIconLayout(*button, NewsFeedFormatter::FormatLinkTitle(*link),
                         NewsFeedFormatter::FormatIcon(*link), iconTemplates_);
        OpenOnClick(*button, link->Url, "ButtonOld", link->Title.empty() ? newsID_ : link->Title);
        ++link;
    }
}

bool NewsFeedDetailInfo::ParseActions(const Item& news) {
    for (size_t i = 0; i < buttons_.size(); ++i) {
        // Two actions and three buttons leave the third one hidden; actions beyond the number of
        // buttons are not shown.
        buttons_[i]->GetNode()->SetActive(i < news.Actions.size());
        if (i >= news.Actions.size())
            continue;
        const auto& action = news.Actions[i];
        ActionIconLayout(*buttons_[i], action.Title, action.IconName, iconTemplates_);
        OpenOnClick(*buttons_[i], action.Url, "ButtonOld",
                    action.Title.empty() ? newsID_ : action.Title);
    }
    return !news.Actions.empty();
}

void NewsFeedDetailInfo::OpenOnClick(Button& button, const std::string& url,
                                     const std::string& source, const std::string& linkIdentifier) {
    // Captures the strings by copy, because the click may come long after the news passed in by
    // reference is gone.
    button.OnButtonClick.Set([=](Button&) {
        Audio::PlayClick();
        NewsFeedProvider::OpenUrl(url, source, linkIdentifier);
    });
}

void NewsFeedDetailInfo::ActionIconLayout(Button& button, const std::string& caption,
                                          const std::string& iconName,
                                          const NewsFeedCustomizer::IconTemplates& iconTemplates) {
    constexpr const char* Icon = "Icon";
    // Removed at once, since the new icon gets the same name and a search by name should find just
    // that one.
    if (Engine::Node* old = button.GetNode()->Find(Icon))
        DestroyNow(old);
    SpriteText& text = CaptionOf(button);
    // Undoes the room that an earlier icon took, so a caption without one has equal borders on
    // both sides.
    text.BorderMin.x = text.BorderMax.x;
    const auto original = std::ranges::find_if(iconTemplates, [&](const auto& candidate) {
        // Compares only the beginning of the template's name, and the first match in the list
        // wins. An empty name would match every template, so it is ruled out.
        return !iconName.empty() && candidate->Root().Name().starts_with(iconName);
    });
    if (original != iconTemplates.end()) {
        auto* icon = Engine::Instantiate(*original, button.GetNode())->Get<SpriteBase>();
        icon->GetNode()->SetName(Icon);
        icon->GetNode()->SetLocalPosition({0, 0, -1});
        UIUtils::ApplyStyles(icon->GetNode());
        // The caption starts behind the icon: borders of 10 and 6 around a width of 24 give 40.
        text.BorderMin.x = icon->BorderMin.x + icon->DesignSize.x + icon->BorderMax.x;
    }
    text.SetText(caption);
}

// --- Rows ---

int NewsFeedDetailInfo::ItemCount(int /*section*/) {
    // Five blocks give 2 + 5 + 1 = 8 rows, with the credits at index 7.
    return copyrightControlItem_ ? Text + static_cast<int>(infoBlockViews_.size()) + 1 : 0;
}

// Creates nothing in spite of its name, but hands out controls that exist already. GetItemSpace
// can therefore call it just to read a height.
Control* NewsFeedDetailInfo::CreateItem(int /*section*/, int index) {
    if (index == Gap)
        return fakeControlItem_.Get();
    if (index == Header)
        return viewControlItem_.Get();
    const size_t block = index - Text;
    return block < infoBlockViews_.size() ? infoBlockViews_[block].Get()
                                          : copyrightControlItem_.Get();
}

float NewsFeedDetailInfo::GetItemSpace(int section, int index) {
    // Rounded up just as in OnLayout, so that the ground begins where the header does.
    if (index == Gap)
        return std::ceil(EndPoint());
    const float height = CreateItem(section, index)->DesignSize.y;
    return index == Header ? std::ceil(height) : height;
}

float NewsFeedDetailInfo::TextControlItemsHeight() const {
    float height = 0;
    for (const auto& view : infoBlockViews_)
        height += view->TextHeight();
    return height;
}

// --- Where the text lies ---

float NewsFeedDetailInfo::PictureHeight() const {
    // Upright, a page 400 wide has a picture 225 high; in landscape the picture takes the whole
    // height.
    const Vector2 page = Size(true);
    return isLandscape ? page.y : PictureShape * page.x;
}

// Where the header begins before any scrolling. In landscape it lies at the bottom of the page: a
// height of 400 and a header of 72 give 328.
float NewsFeedDetailInfo::EndPoint() const {
    return isLandscape ? std::max(0.0f, Size(true).y - viewControlItem_->DesignSize.y)
                       : PictureHeight();
}

float NewsFeedDetailInfo::FakeOffset() const {
    if (!copyrightControlItem_)
        return 0;
    const float picture = PictureHeight();
    const float content = viewControlItem_->DesignSize.y + TextControlItemsHeight() +
                          copyrightControlItem_->DesignSize.y;
    const float end = EndPoint();
    // The way ends at half the picture, or earlier for short content, where its lower end meets
    // that of the picture.
    const float upper = std::max(picture / 2, picture - content);
    // Also keeps the division below from dividing by 0, as when a landscape page has nothing but
    // its header.
    if (end <= upper)
        return 0;
    const float header = std::clamp(end - ScrollPosition(), upper, end);
    // With a picture of 225 and long content, end is 225 and upper 112.5. Scrolling by 0 gives 0,
    // by 56.25 gives 0.5, and by 112.5 or more gives 1.
    return 1 - (header - upper) / (end - upper);
}

// --- Layout ---

void NewsFeedDetailInfo::OnLayout() {
    const Vector2 points = Size(true);
    // Measuring also scrolls to the top, so it must not run on every layout but only for new texts
    // or a new page size.
    if (copyrightControlItem_ && (shouldUpdateTexts_ || points != prevSize_)) {
        prevSize_ = points;
        shouldUpdateTexts_ = false;
        maxInset = SafeZones::GetInterfaceSafeZoneInsets().bottom / PixelScale();
        // Links come before the title, which gets the width that the buttons leave over. The reset
        // follows the blocks, so that the list asks for the new heights.
        LayoutLinks();
        LayoutTitle();
        LayoutBlocks();
        ResetContent();
        ScrollToPos(0, false, false);
    }
    ListControl::OnLayout();
    // Runs on every layout, after that of the list, because the offset and the ground follow the
    // scroll position.
    const float offset = FakeOffset();
    backgrounds_->SetFakeItemSpace(std::ceil(EndPoint()) - ScrollPosition());
    backgrounds_->SetOffset(offset);
    LayoutArrow(offset);
}

void NewsFeedDetailInfo::LayoutLinks() {
    const Vector2 points = prevSize_;
    FitButtons();
    float sum = 0;
    for (const auto& button : buttons_) {
        if (!IsShown(button))
            continue;
        // Puts the buttons side by side: two of 140 begin at 0 and 140 and make a sum of 280,
        // which an upright page of 400 centres with 60 to the left.
        button->BorderMin.x = sum;
        sum += button->DesignSize.x;
    }
    buttonsContainer_->DesignSize.x = sum;
    // Set anew each time, as the row of buttons may be added to it below.
    viewControlItem_->DesignSize.y = HeaderHeight;
    if (isLandscape) {
        buttonsContainer_->Anchor[0] = anchor::MAX_SIDE;
        buttonsContainer_->BorderMax.x = 0;
        textContainer_->DesignSize.x = points.x - sum;
    } else {
        buttonsContainer_->Anchor[0] = anchor::MIN_SIDE;
        buttonsContainer_->BorderMin.x = WholePixel((points.x - sum) / 2);
        textContainer_->DesignSize.x = points.x;
        if (sum > 0)
            viewControlItem_->DesignSize.y += buttonsContainer_->DesignSize.y;
    }
}

/// All as wide as the widest. Beside the title they share half of the page.
void NewsFeedDetailInfo::FitButtons() {
    constexpr float LeastWidth = 140;
    // At least 1, so that a page without buttons doesn't divide by 0.
    const auto shown = std::max<long>(1, std::ranges::count_if(buttons_, IsShown));
    // In landscape, a page of 800 with two buttons allows 200 for each. This limit is applied
    // last, so on a narrow page it wins over LeastWidth.
    const float mostWidth = prevSize_.x / 2 / (isLandscape ? float(shown) : 1);
    float width = 0;
    for (const auto& button : buttons_)
        if (IsShown(button))
            width = std::max(
                width,
                EvenSize(std::min(std::max(LeastWidth, SufficientWidth(*button)), mostWidth)));
    for (const auto& button : buttons_) {
        button->DesignSize.x = width;
        SpriteText& caption = CaptionOf(*button);
        caption.SetExpectedWidth(width - caption.BorderMin.x - caption.BorderMax.x);
    }
}

void NewsFeedDetailInfo::LayoutTitle() {
    constexpr float MostHeight = 44;  // Two lines
    constexpr float TitleToDate = 2;
    const float borders = titleControl_->BorderMin.x + titleControl_->BorderMax.x;
    titleControl_->SetExpectedWidthAndHeight(textContainer_->DesignSize.x - borders, MostHeight);
    for (const auto& text : {titleControl_, dateControl_})
        if (text->Text().empty())
            text->DesignSize.y = 0;
    // The date keeps clear of the title whatever its height: a border of 10, a title of 22 and the
    // distance of 2 give 34. An empty title counts as 0, which is why that is set above.
    dateControl_->BorderMax.y =
        titleControl_->BorderMax.y + titleControl_->DesignSize.y + TitleToDate;
}

void NewsFeedDetailInfo::LayoutBlocks() {
    for (const auto& view : infoBlockViews_) {
        // Style and material must be settled before UpdateSize, which reads the height of the
        // text.
        view->UpdateTextMaterial();
        view->UpdateSize(prevSize_.x);
    }
    SpriteText& credits = *copyrightSpriteText_;
    UIUtils::ApplyStyles(copyrightControlItem_->GetNode());
    credits.SetExpectedWidth(prevSize_.x - credits.BorderMin.x - credits.BorderMax.x);
    credits.SetText(HightlightHrefs(copyright_));
    credits.LayoutText();
    if (copyright_.empty())
        credits.DesignSize.y = 0;
    // Without credits the row stays in the list, with only the borders of its text as height.
    copyrightControlItem_->DesignSize.y = EvenSize(HeightWithBorders(credits));
}

/// It would lie below the bar of a phone that has no buttons.
void NewsFeedDetailInfo::LayoutArrow(float offset) {
    const float way = offset - 0.5f;
    const bool isNeeded = maxInset == 0 && CanScrollContent();
    // The alpha is 1 at offsets 0 and 1, 0.0625 at 0.75 and 0 at 0.5. The arrow turns over just
    // there, so the change of direction isn't seen.
    arrowControl_->alpha = isNeeded ? std::pow(way * 2, 4.0f) : 0;
    arrowControl_->GetNode()->SetLocalScale({1, way > 0 ? -1.0f : 1.0f, 1});
}

}  // namespace Corvane::Interface::NewsFeed

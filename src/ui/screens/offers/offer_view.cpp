/*
 * Builds and styles the panel of an offer in three layouts: whole, half, and popup, which is the
 * whole panel with a heading above it. Build creates the parts with their default places; Revamp,
 * SetInfo and ShowDetails then move, add or hide some of them, and Customize applies the pictures
 * and colours once they are loaded. Parts that a layout lacks stay null, so the methods test for
 * them or for the layout. The view decides nothing about the offer: it passes clicks and updates
 * on as events.
 */
#include "ui/screens/offers/offer_view.h"

#include "engine/core/format.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "metagame/model/rewards/metagame_bags_config.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/date_countdown.h"
#include "ui/kit/fx/fx_action_player.h"
#include "ui/kit/fx/fx_effects.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/purchase_loading_modal.h"
#include "ui/screens/offers/offer_assets.h"
#include "ui/screens/offers/offer_contents.h"
#include "ui/screens/shop/buy_button.h"

namespace ui {

using configuration::DiscountType;

// The offer's value

OfferValueView& OfferValueView::Create(theme::Parent parent, float scale) {
  RectTransform& rect = RectTransform::Create("OfferValueView", &parent.transform);
  rect.SetSize({190, 190});
  rect.SetLocalScale({scale, scale, 1});
  auto& view = rect.GetObject().Add<OfferValueView>();
  view._background = &theme::CreateIcon(rect, "burst", 206);
  view._background->GetTransform().SetLocalRotation(core::Quaternion::Euler({0, 0, -12}));
  theme::Lettering number = theme::Caption(theme::Tone::Red, 58);
  number.style.leastScale = 0.5f;
  view._value = &theme::Place(theme::CreateText(rect, "", number), {0, 14}, {136, 70});
  theme::Lettering words = theme::Caption(theme::Tone::Red, 26);
  words.style.leastScale = 0.5f;
  view._description = &theme::Place(theme::CreateText(rect, "", words), {0, -34}, {124, 34});
  return view;
}

void OfferValueView::Show(bool shown, std::string_view numberKey, const core::Token& number,
                          std::string_view descriptionKey) {
  GetObject().SetActive(shown);
  Localizer::ApplyLocalization(_value.Get(), numberKey, {number});
  Localizer::ApplyLocalization(_description.Get(), ToUpper(Localizer::Localize(descriptionKey)));
}

void OfferValueView::SetDiscount(DiscountType type, float value) {
  // Rounds to whole percents. A value of 1.25 means 25 percent more for the same price, or 20
  // percent off for the same contents, as 1 - 1 / 1.25 is 0.2.
  const auto percent = [](float share) { return static_cast<int32_t>(std::nearbyint(share * 100)); };
  if (type == DiscountType::Free) {
    const int32_t more = percent(value - 1);
    Show(more > 0, "percentage", more, "offer_discount_more");
  } else if (type == DiscountType::Off) {
    // The test avoids a division by zero. Values up to 1 give zero or less, and Show then hides
    // the badge.
    const int32_t off = value > 0 ? percent(1 - 1 / value) : 0;
    Show(off > 0, "percentage", off, "offer_discount_off");
  } else {
    // Here the value is shown as a factor, so a value of 1 says nothing and is hidden.
    Show(value > 1, "arena_pack_value_number", core::FormatNumber(value, "0.##"), "arena_pack_value");
  }
}

void OfferValueView::Customize(const OfferAssets& assets) {
  _background->sprite = Sprites::Find(assets.OfferCustomization.ValueImage);
  _value->look.fill = _description->look.fill = assets.OfferCustomization.ValueColor;
}

// The content of bags

OfferDetailView& OfferDetailView::Create(theme::Parent parent) {
  RectTransform& rect = RectTransform::Create("OfferDetailView", &parent.transform);
  rect.GetObject().Add<Row>(StackStyle{.spacing = 20, .align = 0});
  return rect.GetObject().Add<OfferDetailView>();
}

void OfferDetailView::Setup(const metagame::BagSummary& summary, bool showCompact) {
  using enum metagame::ItemRarity;
  const auto add = [&](const char* icon, int32_t amount) {
    // Kinds that the bags don't hold get no label.
    if (amount <= 0) return;
    Image& label =
        theme::CreateLabel(*this, icon, "x" + core::FormatNumber(amount, "0"), Surface(core::Color::Clear));
    label.takesTouches = false;
  };
  // A rarity without an entry counts as zero.
  const auto of = [&](metagame::ItemRarity rarity) {
    const auto count = summary.TotalPerRarity.find(rarity);
    return count == summary.TotalPerRarity.end() ? 0 : count->second;
  };
  add("common_cards", summary.TotalItems);
  // The words stand between the total and the rarities, so they apply to the numbers after them.
  // The compact form leaves out both the words and the strings to save room.
  if (!showCompact) {
    Text& atLeast = theme::CreateText(*this, "", theme::Plain(theme::Pale, 34));
    Localizer::ApplyLocalization(&atLeast, "detailed_offer_at_least_label");
  }
  add("unique_card", of(UNIQUE));
  add("epic_card", of(EPIC));
  add("rare_card", of(RARE));
  if (!showCompact) add("string", summary.TotalStrings);
}

// The offer

OfferView& OfferView::Create(Layout layout) {
  RectTransform& rect = RectTransform::Create("OfferView", nullptr);
  rect.SetSize(layout == Layout::Whole ? Size : layout == Layout::Half ? HalfSize : PopupSize);
  auto& view = rect.GetObject().Add<OfferView>();
  view.Build(layout);
  return view;
}

void OfferView::BuildHeading() {
  Image& heading = theme::CreateHeading(*this, "", theme::Tone::Orange);
  theme::Pin(heading, {0.5f, 1}, {0, -52}, {Size.x, 104});
  _headingTitle = &theme::CaptionOf(heading);
  // Customize colours this parent of the caption, not the whole heading.
  _heading = _headingTitle->GetTransform().Parent()->GetObject().Get<Image>();
  heading.GetObject().Add<Row>(StackStyle{.spacing = 24, .padding = {.right = 32}, .stretch = true});
  RectTransform& name = theme::RectOf(*_heading);
  name.SetHints({.shrinksFirst = true});  // the name shrinks before the time does
  RectTransform& rest = RectTransform::Create("Rest", &heading.GetTransform());
  rest.SetHints({.flexible = {1, -1}});
  rest.GetObject().Add<Row>(StackStyle{.align = 1});
  DateCountdown& time = DateCountdown::Create(rest, 42);
  time.SetLabel(Localizer::Localize("shop_arena_offer_timer"));
  _remainingTime = &time;
}

void OfferView::Build(Layout layout) {
  _layout = layout;
  const bool isHalf = layout == Layout::Half;
  const core::Vector2 size = isHalf ? HalfSize : Size;
  if (layout == Layout::Popup) BuildHeading();

  Image& border = theme::CreatePanel(*this, {}, Surface(theme::Tone::Gold.Fill(), 52).Shadow(0, 12));
  // The panel rests on the lower edge and has the same size in a popup as in the whole layout. The
  // heading takes the top 104 of the popup.
  theme::Pin(border, {0.5f, 0}, {0, size.y / 2}, size);
  _border = &border;
  Image& panel = theme::CreatePanel(border, {}, Surface(theme::Night, 46));
  panel.GetRect().Fill(8, 8, 8, 8);
  panel.takesTouches = false;
  _background = &panel;
  // The mask cuts off what a background picture has beyond the panel. It stays inactive until
  // ShowBackground has found a picture.
  Image& cut = theme::CreatePanel(panel, {}, Surface(theme::Night, 40));
  cut.GetRect().Fill(6, 6, 6, 6);
  cut.takesTouches = false;
  cut.GetObject().Add<ShapeMask>();
  cut.GetObject().SetActive(false);
  _backgroundPicture = &theme::CreateIcon(cut, "");
  _pattern = &theme::CreateIcon(panel, "");
  _pattern->GetRect().Fill(6, 6, 6, 6);
  _theme = &theme::Pin(theme::CreateIcon(panel, ""), {1, 1}, {-210, -90}, {150, 150});
  // The whole panel acts as a button, which is why the panels inside it take no touches. The price
  // button raises the same event, so listeners can't tell the two apart.
  border.GetObject().Add<AnimatedButton>().Clicked.Add<&OfferView::Clicked>(this);

  // `x` and `above` are distances from the upper left corner, while offsets count upwards, hence
  // the minus signs. The half title with 32, 40, 312 and 70 reaches from {32, -110} to {344, -40}.
  const auto text = [&](const theme::Lettering& lettering, float x, float above, float width,
                        float height) -> Text* {
    theme::Lettering fitting = lettering;
    fitting.style.leastScale = 0.55f;
    if (!isHalf) fitting.At(Align::Left);
    Text& made = theme::CreateText(border, "", fitting);
    made.GetRect().SetAnchors({0, 1}, {0, 1});
    made.GetRect().SetOffsets({x, -above - height}, {x + width, -above});
    return &made;
  };
  _title = isHalf ? text(theme::Title(52), 32, 40, 312, 70) : text(theme::Title(60), 48, 34, 780, 72);
  // The half layout has no room for a description, so _description stays null there.
  if (!isHalf) _description = text(theme::Plain(theme::Pale, 36), 48, 104, 780, 48);
  _footnote = isHalf ? text(theme::Plain(theme::Pale, 34), 32, 430, 430, 46)
                     : text(theme::Plain(theme::Pale, 36), 48, 480, 470, 56);
  _footnote->GetObject().name = "Footnote";

  _contents = &OfferContentsView::Create(border);
  RectTransform& contents = theme::RectOf(*_contents);
  contents.SetAnchors({0, 1}, {0, 1});
  if (isHalf)
    contents.SetOffsets({32, -416}, {462, -116});
  else
    contents.SetOffsets({48, -412}, {965, -176});
  _contents->InfoClicked.Add<&OfferView::InfoClicked>(this);

  _price = &BuyButtonView::Create(border);
  if (isHalf)
    theme::Pin(*_price, {0.5f, 0}, {0, 93}, {430, 110});
  else
    theme::Pin(*_price, {1, 0}, {-254, 99}, {429, 122});
  _price->Clicked.Add<&OfferView::Clicked>(this);

  // Covers the whole panel, and is created after the texts, contents and price so that it lies
  // over them.
  Image& soldOut = theme::CreatePanel(border, {}, Surface(theme::Shade.WithAlpha(0.7f), 52));
  soldOut.GetRect().Fill();
  soldOut.GetObject().SetActive(false);
  Localizer::ApplyLocalization(&theme::CreateText(soldOut, "", theme::Title()), "offer_sold_out_label");
  _soldOut = &soldOut.GetObject();

  _loading = &PurchaseLoadingModal::Create(border);
  // The size is given before scaling: in the half layout, 190 appears as 152.
  _value = &theme::Pin(OfferValueView::Create(border, isHalf ? 0.8f : 1), {1, 1},
                       isHalf ? core::Vector2{-52, -22} : core::Vector2{-84, -40}, {190, 190});

  // All offer views share this one effect, so it must not be changed for a single view. The curve
  // passes 1, with 1.08 at 0.6 of its length, and Clamp has to be off for the scale to follow it.
  static const auto springUp = [] {
    const auto effect = std::make_shared<FxScaleEffect>();
    effect->StartScale = {0.9f, 0.9f, 1};
    effect->EaseCurve = core::Curve({{0, 0, 0, 3.2f}, {0.6f, 1.08f}, {1, 1}});
    effect->Clamp = false;
    return effect;
  }();
  _transitionEnter = &GetObject().Add<FxActionPlayer>();
  _transitionEnter->AddAction({std::make_shared<FxAlphaEffect>(), &GetObject(), 0.15});
  _transitionEnter->AddAction({springUp, &GetObject(), 0.3});
}

void OfferView::Revamp() {
  // The contents keep their height of 300 and move down by 50, which makes room for the footnote
  // of 46.
  if (_layout == Layout::Half) {  // the footnote moves above the contents
    _footnote->GetRect().SetOffsets({32, -160}, {462, -114});
    theme::RectOf(*_contents).SetOffsets({32, -466}, {462, -166});
    return;
  }
  for (const core::Ref<Text>& text : {_title, _description, _footnote}) {
    TextStyle style = text->Style();
    style.align = Align::Center;
    text->SetStyle(style);
  }
  // From 160 to 853 the middle is 506.5, the same as that of the contents, which reach from 48 to
  // 965.
  _title->GetRect().SetOffsets({160, -106}, {853, -34});
  _description->GetRect().SetOffsets({160, -152}, {853, -104});
  _footnote->GetRect().SetOffsets({495, -536}, {965, -480});
  // The price changes to the left side and ends at 476.5, just before the footnote, which now
  // starts at 495.
  theme::Pin(*_price, {0, 0}, {262, 99}, {429, 122});
}

void OfferView::Update() {
  if (!_isStopped) Updated();
}

void OfferView::SetHeading(const LocalizedString& heading) {
  // Only the popup layout has a heading; elsewhere the text is ignored.
  if (_headingTitle) Localizer::ApplyLocalization(_headingTitle.Get(), heading);
}

void OfferView::SetTitle(const LocalizedString& title) { Localizer::ApplyLocalization(_title.Get(), title); }

void OfferView::SetDescription(const LocalizedString& description) {
  if (_description) Localizer::ApplyLocalization(_description.Get(), description);
}

void OfferView::SetInfo(const LocalizedString& info) {
  const bool isHalf = _layout == Layout::Half;
  // The line is created on first use, and later calls just replace its text.
  if (!_info) {
    theme::Lettering words = theme::Plain(theme::Pale, 30);
    words.style.leastScale = 0.55f;
    if (!isHalf) words.At(Align::Left);
    _info = &theme::CreateText(*_border, "", words);
    _info->look.fill = _footnote->look.fill;
    _info->GetRect().SetAnchors({0, 1}, {0, 1});
    _info->GetRect().SetOffsets(isHalf ? core::Vector2{32, -424} : core::Vector2{48, -464},
                                isHalf ? core::Vector2{462, -382} : core::Vector2{518, -420});
    // The contents give up 38 of their height, from 300 to 262, for the line below them. In the
    // whole layout it fits between contents and footnote as they are.
    if (isHalf) theme::RectOf(*_contents).SetOffsets({32, -378}, {462, -116});
  }
  Localizer::ApplyLocalization(_info.Get(), info);
}

void OfferView::SetFootnote(const LocalizedString& footnote) {
  Localizer::ApplyLocalization(_footnote.Get(), footnote);
}

void OfferView::SetNote(const LocalizedString& note) {
  // Adds a new pill with each call, so call it once per view.
  Image& pill = theme::Pin(theme::CreatePill(*_border, ""), {0, 1}, {230, 0}, {380, 56});
  pill.GetObject().name = "Note";
  Localizer::ApplyLocalization(&theme::CaptionOf(pill), note);
}

void OfferView::SetPrice(const metagame::BuyInfo& price, std::string_view iapPrice,
                         std::shared_ptr<Sprite> token) {
  _price->SetupBuyInfo(price, iapPrice, std::move(token));
}

void OfferView::SetRemainingTime(int64_t seconds) {
  if (_remainingTime) _remainingTime->SetRemainingTime(seconds);
}

void OfferView::SetSoldOut(bool isSoldOut) {
  _soldOut->SetActive(isSoldOut);
  // When the offer is not sold out the badge is left alone, since SetDiscount decides whether it
  // is shown.
  if (isSoldOut) _value->GetObject().SetActive(false);
}

void OfferView::ShowDetails(const metagame::BagSummary& summary) {
  // The details lie where the footnote is in the half layout, and where the description is
  // otherwise. That text is switched off below so that the two don't overlap.
  const bool isHalf = _layout == Layout::Half;
  if (!_details) {
    _details = &OfferDetailView::Create(*_border);
    RectTransform& rect = theme::RectOf(*_details);
    rect.SetAnchors({0, 1}, {0, 1});
    rect.SetOffsets({isHalf ? 32.f : 48.f, isHalf ? -476.f : -158.f},
                    {isHalf ? 462.f : 828.f, isHalf ? -424.f : -104.f});
  }
  (isHalf ? _footnote : _description)->GetObject().SetActive(false);
  _details->Setup(summary, isHalf);
}

void OfferView::ShowBackground(const std::string& picture, bool isCropped) {
  core::Transform& cut = *_backgroundPicture->GetTransform().Parent();
  // With no name, or no sprite of that name, the masked area is hidden and the plain background
  // remains.
  const auto sprite = picture.empty() ? nullptr : Sprites::Find(picture);
  cut.GetObject().SetActive(sprite != nullptr);
  if (!sprite) return;
  cut.GetObject().Get<Image>()->surface.fill = _background->surface.fill;  // visible through the picture
  _backgroundPicture->sprite = sprite;
  _backgroundPicture->preserveAspect = isCropped;
  // The 28 are the margins of both inner panels, 8 and 6, on two sides.
  const core::Vector2 room = (_layout == Layout::Half ? HalfSize : Size) - core::Vector2{28, 28};
  const core::Vector2 size = sprite->Size();
  // The larger factor makes the picture cover the room. A picture of 100 by 100 in a room of 400
  // by 200 is scaled by 4 to 400 by 400, and the mask cuts 100 above and below. Pictures that are
  // not cropped are stretched to the room instead.
  const float scale = std::max(room.x / size.x, room.y / size.y);
  theme::Place(*_backgroundPicture, {}, isCropped ? size * scale : room);
}

void OfferView::ShowLogo(const OfferAssets& assets) {
  const OfferAssets::Logo& logo = assets.OfferCustomization.TitleImage;
  const bool hasLogo = !logo.Image.empty();
  // Created when first needed. Later assets without a logo hide it again and bring the title back.
  if (hasLogo && !_logo) _logo = &theme::CreateIcon(*_border, "");
  if (_logo) {
    const bool isHalf = _layout == Layout::Half;  // there is less room above the contents
    const float scale = isHalf ? 0.75f : 1;
    theme::Pin(*_logo, {0.5f, 1}, core::Vector2{0, isHalf ? -63.f : -94.f} + logo.Offset * scale,
               logo.Size * scale)
        .sprite = Sprites::Find(logo.Image);
    _logo->GetObject().SetActive(hasLogo);
  }
  _title->GetObject().SetActive(!hasLogo);
  // While details are shown they have the description's place, so it must not come back.
  if (_description) _description->GetObject().SetActive(!hasLogo && !_details);
  if (!assets.OfferCustomization.IsTitleLeft) return;
  for (const core::Ref<Text>& text : {_title, _description}) {
    if (!text) continue;
    TextStyle left = text->Style();
    left.align = Align::Left;
    text->SetStyle(left);
  }
  // These are the places that Build gave the two texts, restored in case Revamp has centred them.
  if (_layout == Layout::Half) return;
  _title->GetRect().SetOffsets({48, -106}, {828, -34});
  _description->GetRect().SetOffsets({48, -152}, {828, -104});
}

void OfferView::Customize(const OfferAssets& assets) {
  const OfferAssets::LayoutCustomization& look = assets.OfferCustomization;
  // The fill has to be set first: ShowBackground copies it behind the picture, and ReadableOn
  // below judges the text colours by it.
  _background->surface.fill = Fill::Of(look.Background);
  _border->surface.fill = Fill::Of(look.Border);
  ShowBackground(look.BackgroundImage, look.CropBackground);
  ShowLogo(assets);
  _pattern->GetObject().SetActive(!look.BackgroundPattern.empty());
  _pattern->sprite = Sprites::Find(look.BackgroundPattern);
  _pattern->color = core::Color::White.WithAlpha(0.1f);
  _theme->GetObject().SetActive(!look.ThematicImage.empty() && _layout != Layout::Half);
  _theme->sprite = Sprites::Find(look.ThematicImage);
  _title->look.fill = look.TitleColor;
  // The description is missing in the half layout, and the info line exists only after SetInfo.
  for (const core::Ref<Text>& text : {_description, _footnote, _info})
    if (text) text->look.fill = look.DescriptionColor.value_or(theme::ReadableOn(*_background, *text));
  _value->Customize(assets);
  _contents->Customize(assets);
  // BuildHeading sets _heading, _headingTitle and _remainingTime together, so this one test covers
  // all three.
  if (!_heading) return;
  _heading->surface.fill = Fill::Of(assets.StoreSectionCustomization.TitleBackground);
  _headingTitle->look.fill = assets.StoreSectionCustomization.TitleColor;
  _remainingTime->SetForegroundColor(look.TimerTextColor);
}

void OfferView::ShowLoadingPurchase() { _loading->ShowLoading(); }
void OfferView::HideLoadingPurchase() { _loading->HideLoading(); }

void OfferView::TransitionEnter() {
  // An inactive view skips the effect and keeps its look.
  if (GetObject().IsActive()) _transitionEnter->Play();
}
void OfferView::StopTransition() { _transitionEnter->Stop(); }

}  // namespace ui

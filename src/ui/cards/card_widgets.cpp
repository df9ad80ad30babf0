/*
 * Provides the small parts that cards are put together from: bar, badge, ribbon, particles,
 * discount pills and signature move icon. Each Create builds the scene objects and adds the
 * component to their root, and later calls find the parts again through that object instead of
 * stored references. Several methods address children by index, so the order in which Create makes
 * them is part of the contract. Most widgets start hidden and become visible with their first show
 * call.
 */
#include "ui/cards/card_widgets.h"

#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/ui/layout.h"
#include "ui/kit/grayscale.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

using theme::Tone;

const Tone& RarityTone(metagame::ItemRarity rarity) {
  using enum metagame::ItemRarity;
  switch (rarity) {
    case RARE: return Tone::Rare;
    case EPIC: return Tone::Epic;
    case UNIQUE: return Tone::Unique;
    default: return Tone::Common;
  }
}

const Fill LegendFill{{0, theme::Rgb(0xFFF3B0)}, {0.45f, theme::Rgb(0xE88AFF)}, {1, theme::Rgb(0x5A14A8)}};

// Uses the smaller ratio, so the body fits both ways and keeps its shape: a body of 335 x 448 in a
// room of 167.5 x 448 is scaled by min(0.5, 1) = 0.5. Both parts of `size` must be above zero.
void FitBody(core::Transform& body, core::Vector2 size, const core::Behaviour& card) {
  const core::Vector2 room = theme::RectOf(card).Size();
  body.SetLocalScale(core::Vector3::One * std::min(room.x / size.x, room.y / size.y));
}

static Surface BarFillingOf(const Tone& tone) { return theme::BarFilling(tone).Round(12); }

CardProgressBar& CardProgressBar::Create(Bar& bar) { return bar.GetObject().Add<CardProgressBar>(); }

Bar& CardProgressBar::GetBar() const { return *GetObject().Get<Bar>(); }

// With 15 of 20 copies the bar is blue and three quarters full; at 20 it switches to the `full`
// surface, here green. A gem upgrade fills the bar although copies are missing, but the label
// still says "15/20". At the highest level the label is the upper-case maximum text with "+15/" in
// front.
void CardProgressBar::Setup(int32_t copiesOwned, int32_t copiesNeeded, bool isMaxLevel, bool isGemUpgrade) {
  Bar& bar = GetBar();
  Text& label = theme::CaptionOf(*this);
  bar.filling = BarFillingOf(Tone::Blue);
  bar.full = BarFillingOf(isMaxLevel ? Tone::Gold : Tone::Green);
  if (isMaxLevel || isGemUpgrade)
    bar.value = 1;
  else
    SetFillAmount(float(copiesOwned), copiesNeeded);
  const std::string owned = std::to_string(copiesOwned);
  if (!isMaxLevel) return label.SetText(owned + "/" + std::to_string(copiesNeeded));

  LocalizedString text = ToUpper(Localizer::Localize("max_stat_label"));
  text.Text.insert(0, "+" + owned + "/");
  Localizer::ApplyLocalization(&label, text);
}

void CardProgressBar::SetFillAmount(float copies, int32_t copiesNeeded) {
  // Surplus copies are clamped to a full bar. A need of zero or less also counts as full, which
  // avoids the division.
  GetBar().value = copiesNeeded > 0 ? std::clamp(copies / float(copiesNeeded), 0.f, 1.f) : 1;
}

void CardProgressBar::SetLabel(const LocalizedString& text) {
  GetBar().value = 0;
  Localizer::ApplyLocalization(&theme::CaptionOf(*this), text);
}

void CardProgressBar::SetTone(const Tone& tone) {
  GetBar().full = BarFillingOf(tone);
  // The `full` surface is what a bar at 1 shows, so the tone needs this value to be seen.
  GetBar().value = 1;
}

// In a mirrored layout the filling starts at the right. For an area from -100 to 100 that is a
// quarter full, the end is at -50 normally and at 50 when mirrored.
core::Vector3 CardProgressBar::LinkPosition() const {
  const core::Rect area = GetBar().GetRect().Rect();
  const float filled = area.width * FillAmount();
  const bool runsLeft = GetBar().GetRect().IsMirrored();
  return GetTransform().ToWorld(
      {runsLeft ? area.XMax() - filled : area.x + filled, area.y + area.height / 2, 0});
}

CardBadge& CardBadge::Create(theme::Parent card) {
  Image& image = theme::CreateBadge(card, "");
  // ActivateBadge finds the gem as child 1 and the upgrade arrow as child 2, after the caption, so
  // these two must be created in this order.
  theme::CreateIcon(image, "gem", 44);
  theme::Pin(theme::CreateIcon(image, "upgrade"), {0, 0}, {2, 6}, {50, 50});
  image.GetObject().name = "CardBadge";
  image.GetObject().SetActive(false);
  return image.GetObject().Add<CardBadge>();
}

// Empty or blank text keeps the label if the type is unchanged, so a badge can be shown again
// without repeating its number. Another type clears the old text first.
void CardBadge::ActivateBadge(CardBadgeType type, std::string_view text) {
  Text& label = theme::CaptionOf(*this);
  if (type != _type) label.SetText("");
  if (text.find_first_not_of(' ') != text.npos) label.SetText(text);
  _type = type;

  Surface& surface = GetObject().Get<Image>()->surface;
  surface.fill = (type == CardBadgeType::Upgrade ? Tone::Green : Tone::Red).Fill();
  if (type == CardBadgeType::PurchaseWithGems) surface.fill = Tone::Blue.Fill();
  // The gem stands in for a missing text, so this test has to follow the changes to the label.
  GetTransform().Children()[1].GetObject().SetActive(type == CardBadgeType::PurchaseWithGems &&
                                                     label.GetText().empty());
  GetTransform().Children()[2].GetObject().SetActive(type == CardBadgeType::Upgrade);
  GetObject().SetActive(true);
}

void CardBadge::DeactivateBadge() { GetObject().SetActive(false); }

CardTag& CardTag::Create(theme::Parent card, float below) {
  Image& ribbon = theme::CreatePanel(card, {});
  ribbon.takesTouches = false;
  ribbon.GetObject().name = "CardTag";
  RectTransform& rect = ribbon.GetRect();
  rect.SetAnchors({1, 1}, {1, 1});
  // Anchor and pivot are both the upper right corner, so a longer text widens the ribbon to the
  // left. The offset of 8 lets it stick out over the card's edge.
  rect.SetPivot({1, 1});
  rect.SetSize({150, 46});
  rect.SetOffset({8, -below});
  ribbon.GetObject().Add<Row>(StackStyle{.padding = Padding::Sides(18, 0)});
  rect.FitContent(true, false);
  theme::CreateText(ribbon, "", theme::Caption(Tone::Green, 30));
  ribbon.GetObject().SetActive(false);
  return ribbon.GetObject().Add<CardTag>();
}

void CardTag::Show(std::string_view key, const Tone& tone) { Show(Localizer::Localize(key), tone); }
void CardTag::Show(const LocalizedString& text, const Tone& tone) {
  GetObject().SetActive(true);
  GetObject().Get<Image>()->surface = Surface(tone.Fill(), 12).Border(4).Shadow(8, 4);
  // Replaces only the look; the text keeps the style it got in Create.
  theme::CaptionOf(*this).look = theme::Caption(tone, 30).look;
  Localizer::ApplyLocalization(&theme::CaptionOf(*this), text);
}

void CardTag::Hide() { GetObject().SetActive(false); }

CardParticles& CardParticles::Create(const Image& picture) {
  constexpr int lights = 14;
  core::Transform& card = *picture.GetTransform().Parent();
  RectTransform& middle = RectTransform::Create("CardParticles", &card);
  middle.SetAnchors({0.5f, 0.63f}, {0.5f, 0.63f});
  // Taking over the picture's index moves the picture one place up, so the lights are drawn behind
  // it.
  middle.SetSiblingIndex(picture.GetTransform().SiblingIndex());
  for (int i = 0; i < lights; ++i) theme::CreateIcon(middle, i % 3 ? "glow" : "star", i % 3 ? 54 : 40);
  middle.GetObject().SetActive(false);
  return middle.GetObject().Add<CardParticles>();
}

// Each light's position follows from the clock and its index alone, so there is no state to keep.
// At time 0, light 1 has age 0.29: it is 50 + 125 * 0.29 = 86.25 from the middle with an alpha of
// 0.58. Alpha is 0 at both ends of a life, which hides the jump back to the start. Unscaled time
// keeps the lights moving when game time is slowed or stopped.
void CardParticles::Update() {
  constexpr float seconds = 1.8f, from = 50, to = 175, between = 0.29f, degreesBetween = 137.5f;
  for (int i = 0; core::Transform & child : GetTransform().Children()) {
    Image& light = *child.GetObject().Get<Image>();
    const float age = float(std::fmod(core::Time::UnscaledNow() / seconds + double(between * float(i)), 1.0));
    const core::Vector3 way =
        core::Quaternion::Euler(0, 0, degreesBetween * float(i)) * core::Vector3{0, 1, 0};
    light.GetRect().SetOffset(core::Vector2(way.x, way.y) * core::Lerp(from, to, age));
    light.color = theme::PaleGold.WithAlpha(1 - std::abs(2 * age - 1));
    ++i;
  }
}

CardDiscountView& CardDiscountView::Create(theme::Parent card) {
  RectTransform& rect = RectTransform::Create("CardDiscountView", &card.transform);
  rect.Fill();
  const auto pill = [&](core::Vector2 anchor, core::Vector2 at, core::Vector2 size) {
    theme::Pin(theme::CreatePill(rect, ""), anchor, at, size);
  };
  pill({0.5f, 1}, {0, 0}, {250, 54});
  pill({1, 1}, {-50, -64}, {140, 60});
  auto& view = rect.GetObject().Add<CardDiscountView>();
  // Hides both pills, and must come after they are made, because SetupDiscount looks them up as
  // children 0 and 1.
  view.DisableAll();
  return view;
}

void CardDiscountView::SetupDiscount(int32_t discountValue, bool isBestValue, int32_t cardDiscountGroup) {
  static constexpr std::array groups{&Tone::Blue, &Tone::Red};  // indexed by DiscountColorGroup
  // The remainder keeps the index in range for every group: 2 gives blue again and 3 gives red.
  // Even a negative group, converted to an unsigned number, can't leave the array.
  const Tone& tone = isBestValue ? Tone::Gold : *groups[size_t(cardDiscountGroup) % groups.size()];
  const auto show = [&](size_t child, bool shown, const LocalizedString& text) {
    core::SceneObject& pill = GetTransform().Children()[child].GetObject();
    pill.SetActive(shown);
    pill.Get<Image>()->surface = theme::PillSurface(tone);
    theme::Dress(theme::CaptionOf(*pill.Get<Image>()),
                 theme::Strong(isBestValue ? theme::GoldInk : core::Color::White, 36));
    Localizer::ApplyLocalization(&theme::CaptionOf(*pill.Get<Image>()), ToUpper(text));
  };
  // A best value without a discount shows neither pill.
  show(0, isBestValue && discountValue > 0, Localizer::Localize("card_best_value_tag"));
  show(1, discountValue > 0,
       Localizer::Localize("shop_consumable_discount", {std::to_string(discountValue)}));
}

// Signature moves

SignatureMoveIconView& SignatureMoveIconView::Create(theme::Parent parent) {
  Image& label = theme::CreateLabel(parent, "bolt", "", theme::Chip);
  label.GetObject().name = "SignatureMoveIconView";
  label.GetRect().SetSize(Size);
  label.GetObject().SetActive(false);
  return label.GetObject().Add<SignatureMoveIconView>();
}

// A level of 0 is still shown; only a missing one hides the icon. The bolt's alpha is set back to
// 1 because ShowNoSignatureMove may have dimmed it.
void SignatureMoveIconView::ShowSignatureMove(std::optional<int32_t> level, bool isColored) {
  GetObject().SetActive(level.has_value());
  if (level) Localizer::ApplyLocalization(&theme::CaptionOf(*this), "level_small_label", {*level});
  theme::CaptionOf(*this).color = isColored ? core::Color::White : core::Color::White.WithAlpha(0.7f);
  ShowBolt(1, isColored);
}

void SignatureMoveIconView::ShowNoSignatureMove() {
  GetObject().SetActive(true);
  theme::CaptionOf(*this).SetText("–");
  ShowBolt(0.35f, true);
}

void SignatureMoveIconView::ShowBolt(float alpha, bool isColored) {
  // Children without an image, such as the caption, are skipped. A null material brings back the
  // normal drawing after the grey one.
  for (core::Transform& part : GetTransform().Children())
    if (auto* bolt = part.GetObject().Get<Image>()) {
      bolt->color.a = alpha;
      bolt->material = isColored ? nullptr : Grayscale();
    }
}

}  // namespace ui

/*
 * Shows rewards as square cards, with a golden variant for jackpots, and as wedges of a wheel.
 * Each takes a RewardCardInfo and gives its sprite to a RewardSpriteView, which pairs the image
 * with a loader. The parts are made once, in Build or Create, and Setup only fills them, so a view
 * can go from one reward to another. The jackpot card builds on the square one and changes what
 * that has made or set.
 */
#include "ui/cards/reward_cards.h"

#include "engine/core/scene_object.h"
#include "ui/cards/card_widgets.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

using core::Color;
using theme::Tone;

RewardSpriteView& RewardSpriteView::Create(theme::Parent parent, float size) {
  Image& image = theme::CreateIcon(parent, "", size);
  image.takesTouches = false;
  auto& view = image.GetObject().Add<RewardSpriteView>();
  // The loader is a child of the parent, not of the image, and takes 0.4 of the size: 70.4 for a
  // picture of 176.
  view._sprite.emplace(image, assets::CircularLoaderView::Create(parent.transform, size * 0.4f));
  return view;
}

// A null sprite hides the view. This is checked before the move, after which the promise can't be
// relied on.
void RewardSpriteView::SetRewardSprite(assets::SpritePromise sprite) {
  GetObject().SetActive(sprite != nullptr);
  _sprite->SetSprite(std::move(sprite));
}

// Lays out all parts for the fixed Size, whatever size the card has. FitToSize adapts the whole
// face later.
void SquareCardView::Build() {
  Image& face = theme::CreatePanel(*this, Size);
  face.takesTouches = false;
  _face = &face;
  _pattern = &theme::CreateIcon(face, "PatternCard");
  _pattern->GetRect().Fill(6, 6, 6, 6);
  _pattern->surface.Round(26);
  _pattern->color = Color::White.WithAlpha(0.16f);
  _glow = &theme::Pin(theme::CreateIcon(face, "glow"), {0.5f, 0.6f}, {}, {270, 270});
  _picture = &theme::Pin(RewardSpriteView::Create(face, 176), {0.5f, 0.61f}, {}, {176, 176});

  theme::Lettering words = theme::Number(46);
  words.style.leastScale = 0.5f;
  words.style.wrap = TextStyle::Wrap::Late;
  _label = &theme::CreateText(face, "", words);
  _label->GetRect().SetAnchors({0, 0}, {1, 0});
  _label->GetRect().SetOffsets({14, 10}, {-14, 84});

  auto& info = theme::CreateIconButton<AnimatedButton>(face, "info");
  // Stays hidden until SetInfoButtonCallback gives it something to do.
  theme::Pin(info, {1, 1}, {-30, -30}, {72, 72}).GetObject().SetActive(false);
  info.GetObject().name = "Info";
  info.GetObject().Get<Image>()->touchMargin = 30;  // small cards shrink the button, too
  _infoButton = &info;
}

void SquareCardView::Awake() {
  theme::RectOf(*this).Resized.Add<&SquareCardView::FitToSize>(this);
  FitToSize();  // the size may have been set before the card was shown
}
// A resize can come before Build has made the face, and then there is nothing to fit.
void SquareCardView::FitToSize() {
  if (_face) FitBody(_face->GetTransform(), Size, *this);
}

// A reward without a pattern counts as empty and gets a dark panel with neither pattern nor glow.
// Both branches set each of these parts, so nothing of the reward before remains.
void SquareCardView::Setup(const RewardCardInfo& reward) {
  const bool isEmpty = !reward.Pattern;
  _face->surface = isEmpty ? Surface(theme::DarkPanel).Round(32) : theme::CardSurface(Tone::Common);
  // CardSurface returns a whole surface, so the reward's own background has to be put on after it.
  if (!isEmpty) _face->surface.fill = reward.Background;
  _pattern->GetObject().SetActive(!isEmpty);
  _glow->GetObject().SetActive(!isEmpty);
  if (!isEmpty) _pattern->sprite = Sprites::Find(reward.Pattern);
  _picture->SetRewardSprite(reward.Sprite);
  if (reward.Forms) DualCharacterCardEffect::Of(*_picture->GetObject().Get<Image>()).Play(*reward.Forms);
  Localizer::ApplyLocalization(_label.Get(), reward.Label);
}

// The handler is added while no callback is stored yet. Later calls only swap the callback, so one
// click never runs it twice.
void SquareCardView::SetInfoButtonCallback(std::function<void()> onClickAction) {
  if (!_onInfoClick) _infoButton->Clicked.Add<&SquareCardView::OnInfoClick>(this);
  _onInfoClick = std::move(onClickAction);
  _infoButton->GetObject().SetActive(true);
}
void SquareCardView::OnInfoClick() {
  // Calls a copy, because the callback may set a new one and so destroy the function that is
  // running.
  if (const auto click = _onInfoClick) click();
}

void WheelJackpotSquareCardView::Build() {
  SquareCardView::Build();
  _jackpotNoTagLight = &theme::Pin(theme::CreateIcon(Face(), "burst"), {0.5f, 0.6f}, {}, {280, 280});
  // Index 1 puts the light just above the pattern and below the glow, the picture and the label,
  // which would otherwise be covered.
  _jackpotNoTagLight->GetTransform().SetSiblingIndex(1);
  _jackpotNoTagLight->color = theme::PaleGold.WithAlpha(0.6f);
  _jackpotTag = &theme::Pin(theme::CreatePill(Face(), "", Tone::Red), {0.5f, 1}, {0, -4}, {230, 54});
  _jackpotLabelText = &theme::CaptionOf(*_jackpotTag);
  theme::Lettering onTag = theme::Caption(Tone::Red, 36);
  onTag.style.leastScale = 0.6f;
  theme::Dress(*_jackpotLabelText, onTag);
  Image& count = theme::Pin(theme::CreatePill(Face(), "", Tone::Gold), {0, 1}, {38, -62}, {84, 50});
  _jackpotCountText = &theme::CaptionOf(count);
  // Starts with a plain label, a count of 1 and the tag on, so a card is complete even if none of
  // these is set later.
  ApplyJackpotLabel(false);
  SetJackpotCountLabel(1);
  SetJackpotTagActive(true);
}

void WheelJackpotSquareCardView::Setup(const RewardCardInfo& reward) {
  RewardCardInfo won = reward;
  won.Forms.reset();  // only one of a champion's two forms can be won
  SquareCardView::Setup(won);
  // Has to follow the Setup of the base class, which replaces the surface. Even an empty reward
  // thus gets a golden face.
  Face().surface = theme::CardSurface(Tone::Gold);
}

void WheelJackpotSquareCardView::SetJackpotCountLabel(int32_t numOfJackpots) {
  _jackpotCountText->SetText("x" + std::to_string(numOfJackpots));
}
void WheelJackpotSquareCardView::ApplyJackpotLabel(bool useAsterisk) {
  LocalizedString words = Localizer::Localize("wheel_jackpot");
  if (useAsterisk) words.Text += "*";
  Localizer::ApplyLocalization(_jackpotLabelText.Get(), words);
}
// Shows either the tag with its count or the light behind the picture.
void WheelJackpotSquareCardView::SetJackpotTagActive(bool value) {
  _jackpotTag->GetObject().SetActive(value);
  // The text is the caption of a pill, so its parent is switched to take the pill along.
  _jackpotCountText->GetTransform().Parent()->GetObject().SetActive(value);
  _jackpotNoTagLight->GetObject().SetActive(!value);
}

WheelWedgeCardView& WheelWedgeCardView::Create(theme::Parent parent) {
  RectTransform& rect = RectTransform::Create("WheelWedge", &parent.transform);
  rect.SetSize(Size);
  // With the pivot in the middle of the lower edge, SetWedge turns the wedge around its lower end,
  // not around its middle.
  rect.SetPivot({0.5f, 0});
  auto& card = rect.GetObject().Add<WheelWedgeCardView>();
  Image& golden = theme::CreateIcon(rect, "golden_wedge");
  golden.GetRect().Fill();
  golden.GetObject().SetActive(false);
  card._goldenWedge = &golden;
  card._picture = &theme::Pin(RewardSpriteView::Create(rect, 142), {0.5f, 1}, {0, -98}, {142, 142});
  theme::Lettering number = theme::Number(50);
  number.style.leastScale = 0.5f;
  card._itemQuantity = &theme::Pin(theme::CreateText(rect, "", number), {0.5f, 1}, {0, -200}, {132, 60});
  return card;
}

void WheelWedgeCardView::Setup(const RewardCardInfo& reward) {
  _picture->SetRewardSprite(reward.Sprite);
  // Items are drawn smaller, at 113.6 instead of 142. Other rewards set the scale back to 1, since
  // the wedge may have held an item before.
  _picture->GetTransform().SetLocalScale(core::Vector3::One * (reward.IsItem ? 0.8f : 1));
  _itemQuantity->SetText(reward.Quantity);
}

void WheelWedgeCardView::SetAsJackpot(bool isJackpot) { _goldenWedge->GetObject().SetActive(isJackpot); }

// The rotation is set, not added, so calling this again with the same angle changes nothing.
void WheelWedgeCardView::SetWedge(core::Transform& center, float rotation) {
  GetTransform().SetParent(&center, false);
  GetTransform().SetLocalRotation(core::Quaternion::Euler({0, 0, rotation}));
}

}  // namespace ui

/*
 * Builds a card from themed parts and lets derived cards fill it again and again. A derived card
 * calls Reset first, which hides the optional parts and starts loading the picture, then the Show
 * methods for what it needs, and Arrange last, because Arrange gives room only to parts that are
 * active by then. Everything is laid out at the fixed Size, and FitToSize scales the whole body to
 * the real rectangle. The parts are held in _face, which clones copy and then redirect to their
 * own parts.
 */
#include "ui/cards/card_view.h"

#include "engine/core/scene_object.h"
#include "ui/cards/dual_character_effect.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

static constexpr float kFootWords = 36;  // size of the foot's text, which sets the foot's height

RectTransform& CardView::CreateBody(theme::Parent parent, std::string name, core::Vector2 size) {
  RectTransform& rect = RectTransform::Create(std::move(name), &parent.transform);
  rect.SetSize(size);
  // The button has to be here before the card component is added, since Awake connects to it. It
  // stays off until SetupClickCallback.
  rect.GetObject().Add<AnimatedButton>().SetInteractable(false);
  return rect;
}

void CardView::Build() {
  const theme::CardFrame card = theme::CreateCard(*this, "", "", theme::Tone::Common);
  _face.Body = &card.frame.GetTransform();
  _face.Picture = &card.picture;
  TextStyle twoLines = card.name.Style();  // a second line only for long names
  twoLines.leastScale = 0.6f;
  twoLines.wrap = TextStyle::Wrap::Late;
  card.name.SetStyle(twoLines);
  _face.Name = &card.name;
  _face.NameStrip = card.name.GetTransform().Parent()->GetObject().Get<Image>();
  _face.Level = &card.level;
  _face.LevelPlate = card.level.GetTransform().Parent()->GetObject().Get<Image>();
  _face.Progress = &CardProgressBar::Create(card.progress);

  // The panel has no size yet; Arrange stretches it over the picture's area. It is created before
  // the tag and badge, so those are drawn above it.
  Image& locked = theme::CreatePanel(card.frame, {}, Surface(theme::Shade.WithAlpha(0.12f)).Round(26, 0));
  locked.takesTouches = false;
  theme::Place(theme::CreateIcon(locked, "lock"), {0, 28}, {96, 96});
  _face.Locked = &locked;
  _face.LockedLabel = &theme::CreateText(locked, "", theme::Strong(core::Color::White, 38));
  theme::Place(*_face.LockedLabel, {0, -54}, {290, 50});
  _face.Tag = &CardTag::Create(card.frame, 46);
  _face.Badge = &CardBadge::Create(card.frame);
}

void CardView::Awake() {
  theme::RectOf(*this).Resized.Add<&CardView::FitToSize>(this);
  GetObject().Get<AnimatedButton>()->InternalClicked.Add<&CardView::OnClick>(this);
}

// The copied _face still refers to the original's parts. A new field in Face must be listed here
// too, or a clone would go on changing the original card.
void CardView::OnCloned(const core::Copies& copies) {
  Face& f = _face;
  const auto follow = [&](auto&... parts) { (copies.Follow(parts), ...); };
  follow(f.Body, f.Picture, f.NameStrip, f.LevelPlate, f.Locked, f.Name, f.Level, f.LockedLabel, f.Tag,
         f.Badge, f.Progress);
}

void CardView::FitToSize() {
  // Resized can be raised before Build has made the body, so the body may still be null here.
  if (_face.Body) FitBody(*_face.Body, Size, *this);
}

void CardView::SetupClickCallback(std::function<void()> callback) {
  _buttonCallback = std::move(callback);
  GetObject().Get<AnimatedButton>()->SetInteractable(true);
}

void CardView::OnClick() {
  // Calls a copy, because the callback may make this card show something else, and Reset would
  // then destroy the function while it runs.
  if (const auto callback = _buttonCallback) callback();
}

// Drops the previous request first, so that a picture that loads late can't appear on a reused
// card. The picture stays disabled until a sprite arrives, and also if the promise is empty or the
// sprite is null.
void CardView::Reset(const assets::SpritePromise& sprite, const Fill& background) {
  _loading = {};
  if (auto* dual = _face.Picture->GetObject().Get<DualCharacterCardEffect>()) dual->Stop();
  _face.Picture->SetEnabled(false);
  _face.Picture->color = core::Color::White;
  if (sprite)
    _loading = sprite->ApplyToCallback([picture = _face.Picture](const std::shared_ptr<Sprite>& loaded) {
      picture->sprite = loaded;
      picture->SetEnabled(loaded != nullptr);
    });
  _face.Body->GetObject().Get<Image>()->surface.fill = background;
  // Arrange derives the foot's height from this size, so a size set for the previous card must not
  // remain.
  theme::CaptionOf(*_face.Progress).SetSize(kFootWords);
  for (core::SceneObject* part :
       {&_face.NameStrip->GetObject(), &_face.LevelPlate->GetObject(), &_face.Locked->GetObject(),
        &_face.Tag->GetObject(), &_face.Badge->GetObject(), &_face.Progress->GetObject()})
    part->SetActive(false);
  _buttonCallback = nullptr;
  GetObject().Get<AnimatedButton>()->SetInteractable(false);
}

void CardView::Arrange(core::Behaviour* aboveName, float itsHeight, bool isHead) {
  float top = 20;
  const auto stack = [&](const core::Behaviour& part, float from, float height, float margin) {
    // A hidden part leaves `top` as it was, so the parts above it move down. The part's own flag
    // is tested, so this also works while the card itself is inactive.
    if (!part.GetObject().IsActiveSelf()) return;
    theme::RectOf(part).SetAnchors({0, 0}, {1, 0});
    theme::RectOf(part).SetOffsets({margin, from}, {-margin, from + height});
    top = from + height;
  };
  stack(*_face.Progress, 12, 1.45f * theme::CaptionOf(*_face.Progress).Style().size, 12);
  stack(*_face.NameStrip, top + 6, 66, 6);
  if (aboveName) stack(*aboveName, top, itsHeight, 6);
  const float room = Size.y - top, size = std::min(room - 40, isHead ? 280.f : 250.f);
  theme::Pin(*_face.Picture, {0.5f, 0}, {0, top + (isHead ? size / 2 : room / 2 - 4)}, {size, size});
  theme::RectOf(*_face.Locked).Fill(6, top, 6, 6);
}

void CardView::SetupDualCharacterEffect(const DualCharacterForms& forms) {
  DualCharacterCardEffect::Of(*_face.Picture).Play(forms);
}

void CardView::ShowName(const LocalizedString& name) {
  Localizer::ApplyLocalization(_face.Name.Get(), name);
  _face.NameStrip->GetObject().SetActive(true);
}

void CardView::ShowFoot(const LocalizedString& words) {
  _face.Progress->GetObject().SetActive(true);
  _face.Progress->SetLabel(words);
}

void CardView::ShowLevel(int32_t level) {
  constexpr float least = 92, border = 24;
  _face.Level->SetText(std::to_string(level));
  // Some cards show a lineup's power as the level, which has more digits.
  RectTransform& plate = _face.LevelPlate->GetRect();
  // Keeps the plate's left edge in place while it widens to the right. A text 80 wide needs 80 + 2
  // * 24 = 128; texts up to 44 wide keep the least width of 92.
  const float left = plate.Offset().x - plate.Size().x / 2;
  const float width = std::max(least, _face.Level->Measure().x + 2 * border);
  plate.SetSize({width, plate.Size().y});
  plate.SetOffset({left + width / 2, plate.Offset().y});
  _face.LevelPlate->GetObject().SetActive(true);
}

// Overwrites the colours that Reset sets, so it has to come after Reset, and the next Reset undoes
// it.
void CardView::GreyOut() {
  _face.Picture->color = core::Color(0.45f, 0.48f, 0.55f);
  _face.Body->GetObject().Get<Image>()->surface.fill = theme::Tone::Grey.Fill();
}

const Fill CardView::LockedFill{theme::Rgb(0x7F9BD6), theme::Rgb(0x3A56A0)};

// Shows the picture as a silhouette.
void CardView::ShowLocked(const LocalizedString& why, const Fill& background) {
  constexpr core::Color silhouette = theme::Rgb(0x22366F);
  _face.Picture->color = silhouette;
  if (auto* dual = _face.Picture->GetObject().Get<DualCharacterCardEffect>()) dual->SetTint(silhouette);
  _face.Body->GetObject().Get<Image>()->surface.fill = background;
  Localizer::ApplyLocalization(_face.LockedLabel.Get(), why);
  _face.Locked->GetObject().SetActive(true);
}

}  // namespace ui

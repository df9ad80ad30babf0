/*
 * Plays the full-screen celebration of a card's upgrade and lets taps shorten it.
 * UpgradeItemViewController creates the view, and Setup has to come before Present, because
 * StartAnimations reads the stored card. From there each stage starts the next from its end
 * callback: AnimateCard, PresentAttributes, AnimateAttributes and then End, which brings up the
 * hint. OnClick moves along the same chain, guided by the time counted in Update and by the flag
 * that End sets.
 */
#include "ui/screens/cards/upgrade_item.h"

#include "engine/core/time.h"
#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "ui/cards/attribute_views.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/fx/vfx_tiling_scale_controller.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/rewards/fitted_body.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

using core::Color;
using core::Ease;
using core::Vector3;

namespace {

constexpr float kBetweenRows = 0.25f, kFadeIn = 0.2f, kCounting = 0.65f;  // seconds
constexpr float kHoldTime = 2;                                            // seconds until any tap closes this
constexpr core::Vector2 kUpgradedCard{703, 941};
// Half of the card's height is 470.5, so after the rise its lower edge is 470.5 - 441 = 29.5 below
// the point where its centre was. Rows that start at -90 therefore stay clear of it.
constexpr float kRise = 441;  // how far the card moves up, to make room for its attributes
constexpr float kRow = 172, kRowGap = 30, kRowsFrom = -90, kFoot = 210;
constexpr float kPatternSpeed = 0.2f;  // tiles a second
constexpr float kRaysSpeed = 8;        // degrees a second

core::Tween& Fade(Image& image, float to, float seconds) {
  return core::TweenTo(image, image.color.a, to, seconds);
}
core::Tween& Scale(core::Transform& transform, float to, float seconds) {
  return core::TweenLocalScale(transform, {to, to, 1}, seconds);
}

}  // namespace

UpgradeAttributeView& UpgradeAttributeView::Create(theme::Parent parent) {
  Image& row = theme::CreatePanel(parent, {860, kRow}, Surface(theme::Night.WithAlpha(0.5f), 28));
  row.GetObject().name = "UpgradeAttribute";
  // Taps on a row fall through to the background, which handles them for the whole screen. Just
  // the icon takes its own, for the tooltip.
  row.takesTouches = false;
  row.GetObject().Add<Group>().alpha = 0;
  auto& view = row.GetObject().Add<UpgradeAttributeView>();
  view._imgAttributeIcon = &theme::Pin(CreateAttributeIcon(row, 116), {0, 0.5f}, {84, 0}, {116, 116});
  view._imgAttributeIcon->takesTouches = true;
  view._imgAttributeIcon->touchMargin = 10;
  view._imgAttributeIcon->GetObject().Add<AnimatedButton>().Clicked.Add<&UpgradeAttributeView::ShowTooltip>(
      &view);
  // The texts lie in the upper half of the row and the bar in the lower. `left` and `right` are
  // distances from the row's sides: in a width of 860 the name spans 166 to 530, the value 500 to
  // 696 and the increment 690 to 830.
  const auto text = [&](const theme::Lettering& lettering, float left, float right) {
    Text& label = theme::CreateText(row, "", lettering);
    label.GetRect().SetAnchors({0, 0.5f}, {1, 1});
    label.GetRect().SetOffsets({left, -18}, {-right, -12});
    return &label;
  };
  view._lblAttributeName = text(theme::Strong(Color::White, 50).At(Align::Left), 166, 330);
  view._lblAttributeValue = text(theme::Number(62).At(Align::Right), 500, 164);
  view._lblAttributeIncrement = text(theme::Strong(theme::Gain, 56).At(Align::Right), 690, 30);
  view._bar = &theme::CreateProgressBar(row);
  view._bar->GetRect().SetAnchors({0, 0}, {1, 0});
  view._bar->GetRect().SetOffsets({166, 26}, {-30, 64});
  return view;
}

void UpgradeAttributeView::Setup(const ItemAttributeData& current, const ItemAttributeData& upgraded,
                                 std::shared_ptr<MetagameAudioCollection> audio) {
  _attribute = current;
  _metagameAudioPlayer = std::move(audio);
  _change = current.UpgradeTo(upgraded);
  ShowAttribute(*_imgAttributeIcon, current);
  Localizer::ApplyLocalization(_lblAttributeName.Get(), current.Name);
  _lblAttributeIncrement->SetText("+" + _change.GetDifferenceDisplayValue());
  _bar->filling = theme::BarFilling(current.Identifier.GetAttributeTone());
  _bar->full.reset();
  _bar->previous = _change.GetEndValueNormalized();
  // The first number is written here, because Show(0) finds it equal to `_shown` and returns
  // before it sets the text or plays the sound. That call is for the bar.
  _shown = int32_t(_change.StartValue());
  _lblAttributeValue->SetText(std::to_string(_shown));
  Show(0);
}

void UpgradeAttributeView::Animate(float delay, std::function<void()> onComplete) {
  auto& group = *GetObject().Get<Group>();
  core::TweenTo(group, group.alpha, 1, kFadeIn).Delayed(delay).OnStart([this] {
    _metagameAudioPlayer->PlayCardUpgradeItemName();
  });
  // Counting starts when the fade is over: with a delay of 0.25 it runs from 0.45 to 1.1 seconds.
  // The fade belongs to the group and the count to this view, which is why AnimationSkip completes
  // the tweens of both.
  _entrance = &core::Tween::Run(*this, kCounting, [this](float progress) { Show(progress); })
                   .Eased(Ease::Linear)
                   .Delayed(delay + kFadeIn)
                   .OnEnd(std::move(onComplete));
}

void UpgradeAttributeView::AnimationSkip() {
  core::Tween::CompleteAll(*GetObject().Get<Group>());
  core::Tween::CompleteAll(*this);
}

// Moves the bar smoothly but the number in whole steps. The fraction is cut off, so a count from
// 100 to 110 shows 105 at progress 0.55. The text and the sound follow only when the whole number
// changes, not on each frame.
void UpgradeAttributeView::Show(float progress) {
  _bar->value = core::Lerp(_change.GetStartValueNormalized(), _change.GetEndValueNormalized(), progress);
  const auto number = int32_t(core::Lerp(_change.StartValue(), _change.EndValue(), progress));
  if (std::exchange(_shown, number) == number) return;
  _lblAttributeValue->SetText(std::to_string(number));
  _metagameAudioPlayer->PlayCardUpgradeNumberChange();
}

void UpgradeAttributeView::ShowTooltip() {
  if (_attribute) ExplainAttribute(*_imgAttributeIcon, *_attribute, *GetTransform().Parent());
}

UpgradeItemView& UpgradeItemView::Create(std::shared_ptr<MetagameAudioCollection> audio) {
  auto& view = Canvas::Create("UpgradeItemView").GetObject().Add<UpgradeItemView>();
  view._metagameAudioPlayer = std::move(audio);
  Image& ground = theme::CreateBackground(view);
  ground.GetObject().name = "Background";
  ground.GetObject().Add<Button>().Clicked.Add<&UpgradeItemView::OnClick>(&view);
  Image& balls = theme::CreateIcon(ground, "ball");
  balls.preserveAspect = false;
  balls.type = Image::Type::Tiled;
  balls.color = Color::White.WithAlpha(0.03f);
  view._pattern = &balls.GetObject().Add<VFXTilingScaleController>();

  RectTransform& body = FittedBody::Create(view);
  view._cardHolder = &RectTransform::Create("Card", &body);
  view._cardHolder->GetObject().Add<Group>().takesTouches = false;  // touches are for the whole screen
  const auto picture = [&](std::string_view sprite, core::Vector2 at, core::Vector2 size) {
    return &theme::Place(theme::CreateIcon(*view._cardHolder, sprite), at, size);
  };
  view._rays = picture("rays", {}, {2600, 2600});
  view._rays->color = theme::PaleGold.WithAlpha(0.08f);
  view._cardGlow = picture("glow", {}, {1500, 1500});
  view._sparks = &RectTransform::Create("Sparks", view._cardHolder.Get());
  view._title =
      &theme::Place(theme::CreateText(*view._cardHolder, "", theme::GoldTitle(132)), {0, 562}, {1040, 160});
  view._title->GetObject().SetActive(false);
  view._itemCardView = &ItemCardView::Create(*view._cardHolder, kUpgradedCard);
  view._cardOverlay = &theme::CreatePanel(*view._cardHolder, kUpgradedCard, Surface(Color::White, 50));
  view._cardOverlay->takesTouches = false;
  // The level's sign sticks out at a corner, and turns white, too.
  constexpr float scale = kUpgradedCard.x / CardView::Size.x;
  // The numbers for the sign are in the units of a card of CardView::Size, and `scale` brings them
  // to the width of the enlarged card. As a child of the card's overlay, the sign moves and grows
  // with it.
  view._signOverlay =
      &theme::Pin(theme::CreatePanel(*view._cardOverlay, {}, Surface(Color::White, 24 * scale)), {0, 1},
                  core::Vector2{34, -23} * scale, core::Vector2{92, 70} * scale);
  view._signOverlay->takesTouches = false;
  view._particle = picture("glow", {}, {180, 180});
  view._lblMaxUpgrade =
      &theme::Place(theme::CreatePill(*view._cardHolder, Localizer::Localize("max_level_reached").Text),
                    {0, -470}, {420, 76});

  RectTransform& rows = RectTransform::Create("Attributes", &body);
  rows.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
  rows.GetObject().Add<Column>(StackStyle{.spacing = kRowGap});
  rows.FitContent(true, true);
  view._attributeHolder = &rows;

  Text& hint = CreateLocalizedText(view, "tap_to_continue", theme::Strong(Color::White, 46));
  view._hint = &theme::Pin(hint, {0.5f, 0}, {0, 120}, {900, 80});
  hint.takesTouches = false;
  hint.color.a = 0;
  return view;
}

// `card` describes the state before the upgrade, so the title announces its level plus one: a card
// of level 4 reaches 5. The attributes are paired by index, so both lists need the same order.
// Rows are added and never cleared, so this is meant to run once for a view.
void UpgradeItemView::Setup(ItemCardInfo card, const ItemAttributes& upgraded) {
  _card = std::move(card);
  Localizer::ApplyLocalization(_title.Get(),
                               ToUpper(Localizer::Localize("card_reached_level", {_card.Level + 1})));
  for (size_t i = 0; i < std::min(_card.Attributes.size(), upgraded.size()); ++i) {
    // An attribute that doesn't grow gets no row.
    if (_card.Attributes[i].GetDeltaValue(upgraded[i]) <= 0) continue;
    auto& row = UpgradeAttributeView::Create(*_attributeHolder);
    row.Setup(_card.Attributes[i], upgraded[i], _metagameAudioPlayer);
    _attributes.emplace_back(&row);
  }
  FitAttributes();
}

// Places the attributes right below the raised card. If there are few, they are larger.
void UpgradeItemView::FitAttributes() {
  // Three rows are 3 * 202 - 30 = 576 high. The offset places the centre of the column, so half of
  // the scaled height is taken off to keep the top edge at kRowsFrom: at scale 1 the centre is at
  // -90 - 288 = -378. With no rows the height would be -30, and the lower bound of kRow keeps the
  // divisor positive.
  const float room = FittedBody::Size.y / 2 + kRowsFrom - kFoot,
              height = float(_attributes.size()) * (kRow + kRowGap) - kRowGap,
              scale = std::min(1.16f, room / std::max(height, kRow));
  _attributeHolder->SetOffset({0, kRowsFrom - scale * height / 2});
  _attributeHolder->SetLocalScale(Vector3::One * scale);
}

void UpgradeItemView::StartAnimations() {
  _metagameAudioPlayer->PlayCardUpgradeReveal();
  _itemCardView->Setup(ItemCardKind::Upgrade, _card);
  _lblMaxUpgrade->GetObject().SetActive(false);
  AnimateCard();
}

// The card is all white at the moment when its level changes.
void UpgradeItemView::AnimateCard() {
  // The overlays start at 2 - 0.3 = 1.7 seconds and take 0.27, so the card is fully white at 1.97,
  // just before the particle goes at 2. The white card then shrinks for half a second, and
  // PresentAttributes follows at 2.5.
  constexpr float taking = 2, whitening = 0.3f, flash = 0.5f;
  _cardGlow->color.a = _cardOverlay->color.a = _signOverlay->color.a = 0;
  _itemCardView->GetTransform().SetLocalScale({0.98f, 0.98f, 1});
  _sequenceInitialPart = &core::Sequence::Create(*this)
                              .Append(Scale(_itemCardView->GetTransform(), 1, taking))
                              .Join(Fade(*_cardGlow, 1, taking))
                              .Insert(taking - whitening, Fade(*_cardOverlay, 1, whitening * 0.9f))
                              .Insert(taking - whitening, Fade(*_signOverlay, 1, whitening * 0.9f))
                              .Call([this] { _particle->GetObject().SetActive(false); })
                              .Append(Scale(*_cardHolder, 0.85f, flash))
                              .OnEnd([this] { PresentAttributes(); });
}

void UpgradeItemView::PresentAttributes() {
  constexpr float flash = 0.5f, rising = 1;
  _lblMaxUpgrade->GetObject().SetActive(_card.NextItemQuantityToUpgrade < 1);
  Celebrate();
  // Read before the tweens start, so that the rise is relative to where the holder rests. The
  // flash brings the holder back from 0.85 to full size within the first half second, and the rise
  // takes one more.
  const Vector3 place = _cardHolder->LocalPosition();
  _sequence = &core::Sequence::Create(*this)
                   .Append(Scale(_cardGlow->GetTransform(), 2.5f, flash))
                   .Join(Fade(*_cardGlow, 0, flash))
                   .Join(Fade(*_cardOverlay, 0, flash))
                   .Join(Scale(_cardOverlay->GetTransform(), 4, flash))
                   .Join(Fade(*_signOverlay, 0, flash))
                   .Join(Scale(*_cardHolder, 1, flash))
                   .Append(core::TweenLocalPosition(*_cardHolder, place + Vector3{0, kRise, 0}, rising)
                               .Eased(Ease::InOutCubic))
                   .OnEnd([this] { AnimateAttributes(); });
}

void UpgradeItemView::Celebrate() {
  constexpr int sparks = 36;
  constexpr float flying = 1.4f, shining = 0.35f;
  _title->GetObject().SetActive(true);
  _title->GetTransform().SetLocalScale(Vector3::One * 0.01f);
  core::TweenLocalScale(_title->GetTransform(), Vector3::One, 0.5f).Eased(Ease::OutBack).Delayed(0.2f);
  Fade(*_rays, shining, 0.4f);
  for (int i = 0; i < sparks; ++i) {
    // The spread looks random but is the same each time. Sizes run from 40 to 89 and ways from 620
    // to 1039: spark 3 has size 40 + 51 % 50 = 41 and way 620 + 411. The directions are 360 / 36 =
    // 10 degrees apart.
    const float size = float(40 + 17 * i % 50), way = float(620 + 137 * i % 420);
    const core::Vector3 direction =
        core::Quaternion::Euler(0, 0, 360.f * float(i) / sparks) * Vector3{0, 1, 0};
    Image& spark = theme::CreateIcon(*_sparks, "star", size);
    // `spark` is itself a reference, so the captures refer to the image and not to a variable of
    // the loop. The image lives until the end callback destroys it.
    core::Tween::Run(spark, flying,
                     [&spark, way, direction](float progress) {
                       spark.GetTransform().SetLocalPosition(direction * (way * progress));
                       spark.GetTransform().SetLocalRotation(core::Quaternion::Euler(0, 0, 200 * progress));
                       // Fully visible up to two thirds of the progress, then fading to 0.
                       spark.color.a = std::min(1.f, 3 * (1 - progress));
                     })
        .Eased(Ease::OutCubic)
        .OnEnd([&spark] { spark.GetObject().Destroy(); });
  }
}

void UpgradeItemView::AnimateAttributes() {
  for (size_t i = 0; i < _attributes.size(); ++i) {
    // The rows take equally long and start one after another, so the last one also ends last.
    // Three rows start at 0, 0.25 and 0.5 seconds, and with 0.85 each, End comes at 1.35.
    const bool isLast = i + 1 == _attributes.size();
    _attributes[i]->Animate(float(i) * kBetweenRows, [this, isLast] {
      if (isLast) End();
    });
  }
}

void UpgradeItemView::End() {
  _animEnd = true;
  core::TweenTo(*_hint, _hint->color.a, 1, kFadeIn);
}

void UpgradeItemView::Update() {
  const float delta = core::Time::Delta();
  // Turns the rays and also serves OnClick as the clock for kHoldTime.
  _activeTime += delta;
  _rays->GetTransform().SetLocalRotation(core::Quaternion::Euler(0, 0, kRaysSpeed * _activeTime));
  _pattern->offset += core::Vector2::One * (kPatternSpeed * delta);
  // The particle isn't a child of the progress bar, so it is moved to the bar's position on each
  // frame.
  _particle->GetTransform().SetPosition(_itemCardView->Progress().LinkPosition());
}

// A tap closes the screen once the animation has ended or 2 seconds have passed. Before that, a
// tap during the first sequence completes it, together with the card's own animation and sound,
// and a later one skips the remaining stages.
void UpgradeItemView::OnClick() {
  if (_animEnd || _activeTime >= kHoldTime) return Dismissed();
  if (_sequenceInitialPart) {
    _metagameAudioPlayer->StopCardUpgradeReveal();
    _itemCardView->AnimationUpgradeSkip();
    _particle->GetObject().SetActive(false);
    return _sequenceInitialPart->Complete();
  }
  End();
  // The sequence goes before the rows, because its end callback starts their tweens. In the other
  // order those tweens would start after the skip and still play.
  if (_sequence) _sequence->Complete();
  for (const auto& row : _attributes) row->AnimationSkip();
}

UpgradeItemViewController::UpgradeItemViewController(const Services& services,
                                                     std::shared_ptr<IWalletViewController> wallet)
    : ViewControllerImplementation(UpgradeItemView::Create(services->MetagameAudio)),
      _wallet(std::move(wallet)) {
  TView().Dismissed.Add<&UpgradeItemViewController::Close>(this);
}

void UpgradeItemViewController::Present() {
  // Paired with RemoveFromView in Dismiss.
  _wallet->AddHiddenOnView(TView());
  TView().StartAnimations();
}

void UpgradeItemViewController::Dismiss() { _wallet->RemoveFromView(TView()); }

void UpgradeItemViewController::Destroy() {
  // Noted before the base class tears the view down. Closed is raised after that, and only if
  // there was a view to begin with.
  const bool wasThere = View() != nullptr;
  ViewControllerImplementation::Destroy();
  if (wasThere) Closed.Raise();
}

std::shared_ptr<UpgradeItemViewController> CreateUpgradeItemViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, ItemCardInfo card,
    const ItemAttributes& upgraded) {
  const auto screen = core::Make<UpgradeItemViewController>(services, std::move(wallet));
  // Done before the screen is handed out, so that Present finds the card and its rows in place.
  screen->TView().Setup(std::move(card), upgraded);
  return screen;
}

}  // namespace ui

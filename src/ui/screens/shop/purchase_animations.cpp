/*
 * Animates purchases as cards that are built hidden, shown when their delayed flight starts and
 * destroyed at its end. One animation lets cards rise out of the goods and fade, each on its own.
 * The other sends them from a point on the canvas to a counter, where each landing adds an equal
 * share of the purchase. It needs the starting count before the first purchase, because it works
 * with differences and keeps its sum, target and number of flying cards from one purchase to the
 * next.
 */
#include "ui/screens/shop/purchase_animations.h"

#include "engine/core/scene_object.h"
#include "engine/core/shared_random.h"
#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "ui/kit/fx/custom_tweeners.h"

namespace ui {

using core::Vector2;
using core::Vector3;

namespace {

constexpr float kBetweenCards = 0.05f;  // seconds

RectTransform& CreateFlyingCard(theme::Parent parent, const ShopConsumableCellInfo& info) {
  Image& card = theme::CreatePanel(parent, {180, 240}, theme::CardSurface(theme::Tone::Common));
  card.GetObject().name = "FlyingCard";
  card.takesTouches = false;
  if (info.CardBackground) card.surface.fill = *info.CardBackground;
  theme::Pin(theme::CreateIcon(card, "glow"), {0.5f, 0.55f}, {}, {170, 170});
  Image& picture = theme::Pin(theme::CreateIcon(card, ""), {0.5f, 0.55f}, {}, {130, 130});
  picture.SetEnabled(false);
  if (info.CardIcon)
    picture.Own(info.CardIcon->ApplyToCallback([&picture](const std::shared_ptr<Sprite>& sprite) {
      picture.sprite = sprite;
      picture.SetEnabled(sprite != nullptr);
    }));
  if (info.Quantity > 0) {
    Text& quantity = theme::CreateText(card, "x" + std::to_string(info.Quantity), theme::Number(44));
    quantity.GetRect().SetAnchors({0, 0}, {1, 0});
    quantity.GetRect().SetOffsets({8, 4}, {-8, 64});
  }
  card.GetObject().SetActive(false);  // hidden until its flight starts
  return card.GetRect();
}

}  // namespace

ShopBuyCardAnimation& ShopBuyCardAnimation::Create(theme::Parent goods) {
  RectTransform& rect = RectTransform::Create("ShopBuyCardAnimation", &goods.transform);
  SizeHints hints;
  // A layout on the goods must not reserve a place for this object.
  hints.ignored = true;
  rect.SetHints(hints);
  return rect.GetObject().Add<ShopBuyCardAnimation>();
}

void ShopBuyCardAnimation::Play(float delay, std::function<void()> onComplete) {
  constexpr float aside = 80, rise = 420, seconds = 0.7f;
  RectTransform& card = CreateFlyingCard(*this, _card);
  auto& group = card.GetObject().Add<Group>();
  // The sideways shift also sets the tilt: x = 80 gives -16 degrees, x = -80 gives 16, so cards
  // lean towards the side they rise on. The fade starts at 0.49 s and takes 0.21 s, which ends it
  // together with the 0.7 s rise.
  const float x = core::SharedRandom::Range(-aside, aside);
  card.SetOffset({x, 0});
  card.SetLocalScale(Vector3::One * 0.4f);
  card.SetLocalRotation(core::Quaternion::Euler(0, 0, -x * 0.2f));
  core::Sequence::Create(card)
      .Append(core::TweenLocalScale(card, Vector3::One, seconds * 0.45f).Eased(core::Ease::OutBack))
      .Insert(0, core::TweenLocalPosition(card, {x, rise, 0}, seconds).Eased(core::Ease::InOutSine))
      .Insert(double(seconds) * 0.7, core::TweenTo(group, group.alpha, 0, seconds * 0.3f))
      .Call([card = core::Ref<core::SceneObject>(&card.GetObject()), onComplete = std::move(onComplete)] {
        card->Destroy();
        if (onComplete) onComplete();
      })
      .Delayed(delay)
      .OnStart([card = core::Ref<core::SceneObject>(&card.GetObject())] { card->SetActive(true); });
}

void ShopBuyCardAnimation::PlayStack(std::function<void()> onComplete) {
  constexpr int cards = 6;
  for (int i = 0; i < cards - 1; ++i) Play(float(i) * kBetweenCards);
  // All flights last equally long, so the card with the longest delay, 0.25 s, ends last and is
  // the one to report completion.
  Play((cards - 1) * kBetweenCards, std::move(onComplete));
}

void ShopBuyConsumableAnimationManager::Setup(int32_t ownedCopies) {
  _currentNumberOfCards = _currentNumberOfCardsTarget = ownedCopies;
}

void ShopBuyConsumableAnimationManager::CardsBuyStart(int32_t ownedCopies, float animCardNumberMultiplier,
                                                      const ShopConsumableCellInfo& cell, Vector2 position,
                                                      std::function<void(int32_t)> onQuantityUpdated) {
  constexpr float above = 55, pop = 0.2f, flight = 0.4f;
  const int32_t count = int32_t(animCardNumberMultiplier * CardsPerAnimationGroup);
  // Measured from the previous target, not from the number now shown, because cards of an earlier
  // purchase may still be bringing their own share. From 20 to 45 with a multiplier of 5, 30 cards
  // carry 25/30 each.
  const double share = count > 0 ? double(ownedCopies - _currentNumberOfCardsTarget) / count : 0;
  _currentNumberOfCardsTarget = ownedCopies;
  _onQuantityUpdated = std::move(onQuantityUpdated);
  Bounce(1.2f);

  const Canvas& canvas = *GetObject().GetInParents<Canvas>();  // on top of everything else on this canvas
  for (int32_t i = count; i > 0; --i) {
    RectTransform& card = CreateFlyingCard(canvas, cell);
    card.SetPosition({position.x, position.y + above, 0});
    card.SetLocalScale(Vector3::One * 0.5f);
    core::Sequence::Create(*this)
        .Append(core::TweenLocalScale(card, Vector3::One, pop).Eased(core::Ease::OutBack))
        .Append(TweenMoveTowardsTransform(card, GetTransform(), flight).Eased(core::Ease::InOutSine))
        .Join(core::TweenLocalScale(card, Vector3::One * 0.35f, flight))
        .Call([this, card = core::Ref<core::SceneObject>(&card.GetObject()), share] {
          // The card hangs on the canvas, not on the counter, so it may already be gone. Its share
          // counts all the same.
          if (card) card->Destroy();
          Land(share);
        })
        .Delayed(float(i) * kBetweenCards)
        .OnStart([card = core::Ref<core::SceneObject>(&card.GetObject())] {
          if (card) card->SetActive(true);
        });
    ++_currentNumberOfCardsInFlight;
  }
}

void ShopBuyConsumableAnimationManager::Land(double share) {
  _currentNumberOfCards += share;
  --_currentNumberOfCardsInFlight;
  // The sum is kept as a double, since shares are rarely whole. Rounding only the shown number
  // keeps small errors from leaving the counter one short at the end.
  const auto shown = int32_t(std::nearbyint(_currentNumberOfCards));
  GetObject().Get<Text>()->SetText("x" + std::to_string(shown));
  // The strongest bounce marks the last card of all purchases in flight. Before that, only every
  // second landing bounces.
  if (_currentNumberOfCardsInFlight == 0)
    Bounce(1.45f);
  else if (_currentNumberOfCardsInFlight % 2 == 0)
    Bounce(1.15f);
  // Calls a copy, because the callback may start another purchase, which replaces the member while
  // it runs.
  if (const auto updated = _onQuantityUpdated) updated(shown);
}

void ShopBuyConsumableAnimationManager::Bounce(float scale) {
  core::Transform& counter = GetTransform();
  // A bounce still running would go on writing the scale against the new one.
  core::Tween::KillAll(counter);
  counter.SetLocalScale(Vector3::One * scale);
  core::TweenLocalScale(counter, Vector3::One, 0.3f).Eased(core::Ease::OutBack);
}

}  // namespace ui

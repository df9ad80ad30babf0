/*
 * Runs the card round of a floor: cards are dealt from the can, one is chosen and turned over, and
 * it then flies to the loot box or, if it is a bomb, swells and fades. The table moves and scales
 * whole cards, while a card turns and wobbles its own body, so the two kinds of motion don't
 * overwrite each other. Whether a card's object is active tells the table if it is in play.
 * Rewards must be set before cards are flipped, and dealing resets what the earlier steps left
 * behind.
 */
#include "ui/screens/tower/cards.h"

#include "engine/core/delay.h"
#include "engine/core/shared_random.h"
#include "engine/core/time.h"
#include "engine/core/tween.h"
#include "engine/ui/enclosures.h"
#include "metagame/model/items/item_config.h"
#include "metagame/model/rewards/reward_config_retriever.h"
#include "ui/cards/card_widgets.h"
#include "ui/screens/tower/reward_view.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

using core::Ease;
using core::Vector2;
using core::Vector3;
using metagame::TowerOfFortuneReward;

// A card

TowerOfFortuneCardButtonView& TowerOfFortuneCardButtonView::Create(theme::Parent parent, std::string name) {
  constexpr float radius = 34, border = 10;
  RectTransform& rect = RectTransform::Create(std::move(name), &parent.transform);
  rect.SetSize(Size);
  auto& card = rect.GetObject().Add<TowerOfFortuneCardButtonView>();
  card._group = &rect.GetObject().Add<Group>();
  card._button = &rect.GetObject().Add<Button>();
  card._button->Clicked.Add<&TowerOfFortuneCardButtonView::Clicked>(&card);
  // The three faces share this body, so Flip can squeeze them together without touching the scale
  // that the table animates on the card itself.
  card._body = &RectTransform::Create("Body", &rect);
  card._body->Fill();

  card._back =
      &theme::CreatePanel(*card._body, {}, Surface(core::Color::White, radius).Border(border).Shadow(6, 12));
  card._back->GetRect().Fill();
  Image& line = theme::CreatePanel(
      *card._back, {}, Surface(core::Color::Clear, 18).Border(5, core::Color::White.WithAlpha(0.6f)));
  line.takesTouches = false;
  line.GetRect().Fill(28, 28, 28, 28);
  // `none` is the same white with zero alpha, so the shine's gradient changes only in opacity and
  // not in colour.
  const core::Color light = core::Color::White.WithAlpha(0.7f), none = light.WithAlpha(0);
  Image& inside = theme::CreateStage(*card._back, Size, Surface(none, radius).Border(border, none));
  card._shine =
      &theme::CreatePanel(inside, {170, 900}, Surface(Fill({{0, none}, {0.5f, light}, {1, none}}, 90)));
  card._shine->takesTouches = false;
  card._shine->GetTransform().SetLocalRotation(core::Quaternion::Euler({0, 0, -28}));
  card._ball = &theme::Place(theme::CreateIcon(*card._back, ""), {}, {170, 170});

  card._front = &TowerOfFortuneRewardView::Create(*card._body);
  const Fill danger(theme::Rgb(0x6A4A8A), theme::Rgb(0x1E0B33));
  card._bomb = &theme::CreatePanel(*card._body, {}, Surface(danger, radius).Border(border).Shadow(6, 12));
  card._bomb->takesTouches = false;
  card._bomb->GetRect().Fill();
  theme::Place(theme::CreateIcon(*card._bomb, "rays"), {}, {290, 290}).color =
      theme::Tone::Red.light.WithAlpha(0.5f);
  theme::Place(theme::CreateIcon(*card._bomb, "bomb"), {}, {230, 230});
  constexpr float least = 15, most = 20;
  // A speed of its own for each card keeps the cards from wobbling in step.
  card._shakeSpeed = core::SharedRandom::Range(least, most);
  return card;
}

// Undoes Flip, FadeAway and the table's scaling, but not the card's position or rotation, which
// PlayCardDistribution sets. The card stays hidden until its flight starts.
void TowerOfFortuneCardButtonView::ResetState(const TowerOfFortuneFloorLook& look) {
  _back->surface.fill = {look.CardLight, look.CardDark};
  _ball->sprite = look.DrawBall();
  _shine->GetObject().SetActive(look.EnableShine);
  _back->GetObject().SetActive(true);
  _front->GetObject().SetActive(false);
  _bomb->GetObject().SetActive(false);
  _group->alpha = 1;
  _body->SetLocalScale(Vector3::One);
  GetTransform().SetLocalScale(Vector3::One);
  SetInteractable(false);
  GetObject().SetActive(false);
}

// Only notes whether this is a bomb; Flip reads that later to pick the face. On a card that is
// already open, a new reward shows at once, which RevealReward uses for the fallback.
void TowerOfFortuneCardButtonView::SetupReward(const Services& services, const TowerOfFortuneReward& reward) {
  _isBomb = reward.Id == TowerOfFortuneReward::kBomb;
  if (!_isBomb) _front->SetupCard(services, reward.Id, reward.Amount);
}

void TowerOfFortuneCardButtonView::SetInteractable(bool interactable) {
  _button->SetInteractable(interactable);
  // Update stops turning the body once the button is off, which would leave the card tilted by up
  // to 0.7 degrees.
  _body->SetLocalRotation(core::Quaternion::Identity);
}

void TowerOfFortuneCardButtonView::Update() {
  constexpr float degrees = 0.7f, period = 2.4f, way = 900;  // the shine is out of sight on most of its way
  // The shine travels from -450 to 450 every 2.4 s; after 0.6 s it is at 900 * (0.25 - 0.5) =
  // -225.
  const auto passed = static_cast<float>(std::fmod(core::Time::Now(), period)) / period;
  _shine->GetTransform().SetLocalPosition({way * (passed - 0.5f), 0, 0});
  if (!_button->IsInteractable()) return;
  const float turn = degrees * std::sin(static_cast<float>(core::Time::Now()) * _shakeSpeed);
  _body->SetLocalRotation(core::Quaternion::Euler({0, 0, turn}));
}

// The faces are swapped at half time, when the body has no width and the change can't be seen.
// RevealReward times its sound and light to that moment.
void TowerOfFortuneCardButtonView::Flip(float seconds) {
  core::Sequence::Create(*this)
      .Append(core::TweenLocalScale(*_body, {0, 1, 1}, seconds / 2).Eased(Ease::InSine))
      .Call([this] {
        _back->GetObject().SetActive(false);
        (_isBomb ? _bomb->GetObject() : _front->GetObject()).SetActive(true);
      })
      .Append(core::TweenLocalScale(*_body, Vector3::One, seconds / 2).Eased(Ease::OutSine));
}

void TowerOfFortuneCardButtonView::FadeAway(float seconds) {
  // Hiding the card at the end takes it out of play for the table's later loops.
  core::TweenTo(*_group, _group->alpha, 0, seconds).OnEnd([this] { GetObject().SetActive(false); });
}

// The table

constexpr Vector2 kSlots[] = {{-170, 285}, {170, 285}, {-170, -285}, {170, -285}};

TowerOfFortuneCardsView& TowerOfFortuneCardsView::Create(theme::Parent parent) {
  RectTransform& rect = RectTransform::Create("Cards", &parent.transform);
  rect.SetSize(Size);
  // The parent's size is read once, here, so it must be known by now. A parent 540 wide and 1200
  // high gives a scale of 540 / 719, about 0.75; the 1 keeps larger parents from enlarging the
  // table.
  const Vector2 room = RectTransform::Of(&parent.transform)->Size();
  rect.SetLocalScale(Vector3::One * std::min({room.x / Size.x, room.y / Size.y, 1.f}));
  auto& table = rect.GetObject().Add<TowerOfFortuneCardsView>();
  table._shade = &theme::Place(theme::CreatePanel(rect, {}, Surface(core::Color::Black)), {}, {4000, 6000});
  table._shade->takesTouches = false;
  table._shade->SetEnabled(false);
  table._rays = &theme::Place(theme::CreateIcon(rect, "rays"), {}, {1000, 1000});
  table._rays->SetEnabled(false);
  for (int i = 0; i < Cards; ++i) {
    auto& card = TowerOfFortuneCardButtonView::Create(rect, "Card" + std::to_string(i));
    // `i` is captured by value, so CardClicked passes the index of the card that was pressed.
    card.Own(card.Clicked.Add([&table, i] { table.CardClicked(i); }));
    card.GetObject().SetActive(false);
    table._cards[size_t(i)] = &card;
  }
  return table;
}

// Cards are placed in the table's own, possibly shrunk, coordinates, while the can and the loot
// box are given in world coordinates.
Vector2 TowerOfFortuneCardsView::ToTable(Vector3 world) const {
  const Vector3 local = GetTransform().ToLocal(world);
  return {local.x, local.y};
}

// Moves the card sideways first, so that it flies in an arc. `sideways` is the part of the time that this takes.
static core::Tween& FlyTo(TowerOfFortuneCardButtonView& card, Vector2 to, float seconds, float sideways = 1) {
  // The start is read on the first step, not when the tween is made, so a delayed flight begins
  // wherever the card is by then.
  const auto fly = [&card, to, sideways, from = std::optional<Vector3>()](float progress) mutable {
    if (!from) from = card.GetTransform().LocalPosition();
    // With `sideways` at 0.5 and a quarter of the time gone, x has covered 0.875 of its way and y
    // only 0.125. `sideways` must be above zero, as it divides.
    const float x = core::Evaluate(Ease::OutCubic, std::min(progress / sideways, 1.f)),
                y = core::Evaluate(Ease::InOutQuad, progress);
    card.GetTransform().SetLocalPosition({std::lerp(from->x, to.x, x), std::lerp(from->y, to.y, y), 0});
  };
  return core::Tween::Run(card, seconds, fly).Eased(Ease::Linear);
}

core::Task<> TowerOfFortuneCardsView::PlayCardDistribution(const TowerOfFortuneFloorLook& look, Vector3 from,
                                                           int cards, float speed) {
  constexpr float apart = 0.05f, least = 0.2f;
  const float seconds = 0.42f / speed, growing = 0.33f / speed;
  const Vector2 can = ToTable(from);
  _rays->SetEnabled(false);
  _shade->SetEnabled(false);
  for (int i = 0; i < Cards; ++i) {
    TowerOfFortuneCardButtonView& card = *_cards[size_t(i)];
    // An unfinished flip or flight from the last round would otherwise go on changing the card
    // after its reset.
    core::Tween::KillAll(card);
    card.ResetState(look);
    // All four cards are reset first, so with three to deal, the fourth stays hidden and out of
    // play.
    if (i >= cards) continue;
    core::Transform& place = card.GetTransform();
    place.SetLocalPosition({can.x, can.y, 0});
    place.SetLocalScale(Vector3::One * least);
    place.SetLocalRotation(core::Quaternion::Euler({0, 0, -90}));
    const float delay = apart * static_cast<float>(i);
    // The card appears only when its own delay is over, so waiting cards don't lie on top of the
    // can. It moves sideways for 0.25 s of its 0.42 s.
    FlyTo(card, kSlots[i], seconds, 0.25f / 0.42f).Delayed(delay).OnStart([&card] {
      card.GetObject().SetActive(true);
    });
    core::TweenLocalScale(place, Vector3::One, growing).Eased(Ease::InOutCubic).Delayed(delay);
    core::TweenLocalRotation(place, core::Quaternion::Identity, seconds)
        .Eased(Ease::InOutCubic)
        .Delayed(delay);
  }
  // Waits for the last card: 0.42 + 3 * 0.05 = 0.57 s for four cards at speed 1. The delays
  // between cards don't shrink with speed.
  co_await core::Delay(seconds + apart * static_cast<float>(cards - 1));
}

void TowerOfFortuneCardsView::ToggleCardInteractions(bool enabled) {
  // Hidden cards are switched off even when `enabled` is true.
  for (const auto& card : _cards) card->SetInteractable(enabled && card->GetObject().IsActiveSelf());
}

core::Task<> TowerOfFortuneCardsView::SelectCard(int chosen) {
  constexpr float seconds = 0.57f, scale = 1.25f, darkening = 0.8f;
  TowerOfFortuneCardButtonView& card = *_cards[size_t(chosen)];
  _shade->color.a = 0;
  _shade->SetEnabled(true);
  // The order matters: the shade goes above the other cards, then the chosen card goes above the
  // shade.
  _shade->GetTransform().SetAsLast();
  core::TweenTo(*_shade, _shade->color.a, 0.45f, darkening);
  card.GetTransform().SetAsLast();
  FlyTo(card, {}, seconds);
  core::TweenLocalScale(card.GetTransform(), Vector3::One * scale, seconds).Eased(Ease::InOutCubic);
  co_await core::Delay(darkening);
}

void TowerOfFortuneCardsView::SetupRewards(const Services& services, int chosen,
                                           std::span<const TowerOfFortuneReward> rewards) {
  _cards[size_t(chosen)]->SetupReward(services, rewards.front());
  // If card 2 of four was chosen, it gets rewards[0], and cards 0, 1 and 3 get rewards[1] to
  // rewards[3]. `rewards` must not be empty; if it is too short, the remaining cards keep what
  // they had.
  size_t next = 1;
  for (int i = 0; i < Cards && next < rewards.size(); ++i)
    if (i != chosen && _cards[size_t(i)]->GetObject().IsActiveSelf())
      _cards[size_t(i)]->SetupReward(services, rewards[next++]);
}

// Plays the reward's sound, and returns the colour of the light behind its card.
static core::Color PlayCardFX(const Services& services, const TowerOfFortuneReward& reward) {
  using enum metagame::RewardCategory;
  const MetagameAudioCollection& audio = *services->MetagameAudio;
  // Bombs are handled before the lookup, so no reward config is needed for them.
  if (reward.Id == TowerOfFortuneReward::kBomb) {
    audio.PlayTOFBombCardFlipped();
    return theme::Tone::Red.light;
  }
  const auto config = services->RewardConfigs->GetRewardConfig(reward.Id);
  if (config->Category == SkinRewardCategory) {
    audio.PlayTOFSkinCardFlipped();
    return theme::PaleGold;
  }
  if (config->Category != ItemRewardCategory) {
    audio.PlayTOFNormalCardFlipped();
    return theme::PaleGold;
  }
  const metagame::ItemConfig& item = config->Item();
  const metagame::ItemRarity rarity = item.MetagameInfo.Rarity;
  // Characters and strings have their own sounds whatever their rarity, but the light still
  // follows the rarity.
  if (item.IsCharacter())
    audio.PlayTOFSkinCardFlipped();
  else if (item.IsString())
    audio.PlayTOFStringCardFlipped();
  else if (rarity == metagame::ItemRarity::EPIC)
    audio.PlayTOFEpicCardFlipped();
  else if (rarity == metagame::ItemRarity::RARE)
    audio.PlayTOFRareCardFlipped();
  else
    audio.PlayTOFNormalCardFlipped();
  return RarityTone(rarity).light;
}

core::Task<> TowerOfFortuneCardsView::RevealReward(const Services& services, int chosen,
                                                   const TowerOfFortuneReward& reward, float speed) {
  // The parameters are references and may be gone once the task has been suspended, so it keeps
  // copies for the steps after its waits.
  const Services session = services;
  const TowerOfFortuneReward card = reward;
  const float turning = 0.65f / speed, resting = 1.2f / speed;
  _cards[size_t(chosen)]->Flip(turning);
  co_await core::Delay(turning / 2);
  _rays->color = PlayCardFX(session, card).WithAlpha(0);
  _rays->SetEnabled(true);
  _rays->GetTransform().SetAsLast();
  _cards[size_t(chosen)]->GetTransform().SetAsLast();
  core::TweenTo(*_rays, _rays->color.a, 0.7f, turning);
  core::TweenLocalRotation(_rays->GetTransform(), core::Quaternion::Euler({0, 0, 40}), resting + 1);
  // At speed 1, the shade starts to darken at 0.65 s, when the card is fully turned, is darkest at
  // 0.9 s and gone at 1.9 s. The task moves on at 1.85 s.
  core::Sequence::Create(*_shade)
      .Wait(turning / 2)
      .Append(core::TweenTo(*_shade, _shade->color.a, 0.8f, 0.25f / speed))
      .Append(core::TweenTo(*_shade, _shade->color.a, 0, 1 / speed));
  co_await core::Delay(turning / 2 + resting);
  if (!card.UseFallback || !session) co_return;

  const TowerOfFortuneReward coins{.Id = std::string(TowerOfFortuneReward::kFallbackCurrency),
                                   .Amount = card.FallbackValue};
  session->MetagameAudio->PlayTOFGemFallback();
  // The card is already open, so its face changes in place without another flip. This adds another
  // 1.2 s at speed 1.
  _cards[size_t(chosen)]->SetupReward(session, coins);
  co_await core::Delay(resting);
}

core::Task<> TowerOfFortuneCardsView::DismissBomb(int chosen, float speed) {
  constexpr float most = 2.2f;
  const float seconds = 0.45f / speed;
  TowerOfFortuneCardButtonView& card = *_cards[size_t(chosen)];
  core::TweenLocalScale(card.GetTransform(), Vector3::One * most, seconds).Eased(Ease::InQuad);
  core::TweenTo(*_rays, _rays->color.a, 0, seconds);
  card.FadeAway(seconds);
  co_await core::Delay(seconds);
}

core::Task<> TowerOfFortuneCardsView::CardToLootbox(int chosen, Vector3 lootbox, float speed) {
  constexpr float beforehand = 0.9f, seconds = 0.5f, least = 0.35f;
  for (int i = 0; i < Cards; ++i)
    if (i != chosen && _cards[size_t(i)]->GetObject().IsActiveSelf()) {
      TowerOfFortuneCardButtonView& card = *_cards[size_t(i)];
      card.Flip(0.35f / speed);
      // An empty tween serves as a timer. It belongs to the card, so the KillAll in
      // PlayCardDistribution also cancels a fade that hasn't begun.
      core::Tween::Run(card, beforehand / speed, [](float) {}).OnEnd([&card, speed] {
        card.FadeAway(0.4f / speed);
      });
    }
  core::TweenTo(*_rays, _rays->color.a, 0, seconds);
  TowerOfFortuneCardButtonView& card = *_cards[size_t(chosen)];
  FlyTo(card, ToTable(lootbox), seconds).OnEnd([&card] { card.GetObject().SetActive(false); });
  core::TweenLocalScale(card.GetTransform(), Vector3::One * least, seconds).Eased(Ease::InOutCubic);
  // Waits for the other cards to fade, 1.3 s at speed 1. The chosen card's flight takes 0.5 s at
  // any speed, so above speed 2.6 it would outlast this wait.
  co_await core::Delay((beforehand + 0.4f) / speed);
}

void TowerOfFortuneCardsView::ShowAll() {
  for (const auto& card : _cards) card->Flip(0.1f);
}

// Returns at once; the cards are hidden only after `seconds`.
void TowerOfFortuneCardsView::Clear(float seconds) {
  for (const auto& card : _cards)
    if (card->GetObject().IsActiveSelf()) card->FadeAway(seconds);
}

}  // namespace ui

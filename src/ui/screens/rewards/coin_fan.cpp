/*
 * Sends a fixed number of icons out from one point in a fan and pulls them together at another.
 * Update adds up the time and hands each coin in the list to Fly or, once Rest has been called, to
 * Drift. Both work out a coin's place afresh from its index and the time, so no position or speed
 * is stored. Rest can't be undone: it cuts the list down to the coins for which Drift has places.
 */
#include "ui/screens/rewards/coin_fan.h"

#include "engine/core/scene_object.h"
#include "engine/core/time.h"

namespace ui {

using core::Vector2;

namespace {

constexpr size_t kCoins = 35;
// Where coins drift, relative to the middle of the card.
constexpr Vector2 kDrifting[] = {{-390, 190}, {-425, -130}, {400, 150}, {440, -180}, {-345, -330}};
constexpr Vector2 kLying[] = {
    {-455, 0}, {-360, 6}, {372, 6}, {462, 0}};  // beside the middle of the bag's foot

// A pseudo-random number from 0 to 1, always the same for the same arguments.
float Spread(size_t index, float kind) {
  const float wild = std::sin(float(index) * 12.9898f + kind) * 4375.85f;
  return wild - std::floor(wild);
}

void Place(Image& coin, Vector2 place, float radius, float turn) {
  theme::Place(coin, place, {2 * radius, 2 * radius});
  // The width stays at 0.3 or more, so a turning coin doesn't vanish when it is seen edge-on.
  coin.GetTransform().SetLocalScale({std::max(0.3f, std::abs(std::cos(turn))), 1, 1});
}

}  // namespace

CoinFan& CoinFan::Create(theme::Parent parent, std::string_view icon, Vector2 from, Vector2 to) {
  RectTransform& rect = RectTransform::Create("Coins", &parent.transform);
  rect.Fill();
  auto& fan = rect.GetObject().Add<CoinFan>();
  fan._from = from;
  fan._to = to;
  for (size_t i = 0; i < kCoins; ++i) fan._coins.emplace_back(&theme::CreateIcon(rect, icon, 1));
  return fan;
}

void CoinFan::Fly(Image& coin, size_t index) const {
  constexpr float widest = 40 * core::kPi / 180, rising = 0.55f, highest = 1300;
  const float begins = 0.2f * float(index) / kCoins;  // the coins start one after the other
  // Coin 34 begins at 0.19 seconds and rises for 0.45, so it is still on its way up when the rush
  // starts at 0.55. All coins meet at _to after 0.8 seconds nevertheless, as rush is 1 by then.
  const float way = core::Clamp01((_elapsed - begins) / (rising - begins * 0.5f));
  const float angle = widest * (2 * Spread(index, 1) - 1);
  const float reach = highest * (0.35f + 0.65f * Spread(index, 2)) * (1 - (1 - way) * (1 - way));
  const float rush = core::Clamp01((_elapsed - rising) / (Seconds - rising));
  const Vector2 place =
      core::Lerp(_from + Vector2{0.65f * std::sin(angle), std::cos(angle)} * reach, _to, rush * rush);
  Place(coin, place, way > 0 ? core::Lerp(30, 75, (place.y - _from.y) / highest) : 0,
        float(index) + 11 * _elapsed);
}

void CoinFan::Drift(Image& coin, size_t index) const {
  const float swing = float(index) * 1.7f + 1.3f * float(core::Time::Now());
  Place(coin, _to + kDrifting[index] + Vector2{0, 22 * std::sin(swing)}, 34 + 4 * float(index % 3), swing);
}

void CoinFan::Rest(std::optional<float> ground) {
  _rests = true;
  const size_t drifting = std::size(kDrifting), lying = ground ? std::size(kLying) : 0;
  for (size_t i = drifting; i < _coins.size(); ++i)
    if (i >= drifting + lying)
      _coins[i]->GetObject().Destroy();
    else
      Place(*_coins[i], Vector2{0, *ground} + kLying[i - drifting], i % 2 ? 50 : 40, i % 2 ? 0.3f : 1);
  // The lying coins, 5 to 8, leave the list but stay in the scene, so Update no longer moves them.
  // Drift uses the index in kDrifting, so no more coins than it has entries may remain.
  _coins.resize(drifting);
}

void CoinFan::Update() {
  _elapsed += core::Time::Delta();
  for (size_t i = 0; i < _coins.size(); ++i) _rests ? Drift(*_coins[i], i) : Fly(*_coins[i], i);
}

}  // namespace ui

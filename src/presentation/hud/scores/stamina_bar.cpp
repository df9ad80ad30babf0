/*
 * Draws a player's stamina as a stack of layers and turns match values into shares of the bar.
 * Create builds the layers, Setup stores the limits, and SetStamina works out how long the own,
 * gold and turquoise parts are. SetRegularEffect and SetHandicappedEffect read the share that
 * SetStamina left in _own, so they need it to run first. They choose a warning, and Update fades
 * the glow towards it and lets the trail of lost stamina shrink.
 */
#include "presentation/hud/scores/stamina_bar.h"

#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/core/tween.h"
#include "engine/ui/bar.h"
#include "engine/ui/image.h"
#include "engine/ui/painter.h"
#include "ui/theme/surfaces.h"
#include "ui/theme/widgets.h"

namespace presentation {

using core::Color;

namespace {

constexpr float kFollowSpeed = 3;  // how fast the lost part disappears, as a share of it per second
constexpr float kMedium = 0.5f, kLow = 0.25f;
constexpr Color kMediumGlow = Color::FromBytes(255, 230, 116), kLowGlow = Color::FromBytes(255, 79, 79);
constexpr float kGlowAlpha = 0.52f, kGlowSwing = 0.15f, kGlowSeconds = 0.4f;

// Small signs that come and go all over a stretch of the bar.
class Sparks final : public ui::Visual {
 public:
  std::shared_ptr<ui::Sprite> sign;  // null: falling drops are drawn instead
  Color tint = Color::White;

 protected:
  void Paint(ui::Painter& painter) override {
    constexpr int count = 5;
    constexpr float seconds = 0.8f, size = 30, drop = 9, fall = 34;
    const core::Rect area = Area();
    for (int i = 0; i < count; ++i) {
      // The five signs are a fifth of a round apart. The whole part of a round picks the place, so
      // a sign jumps only between two lives, when the sine below makes it invisible. For the first
      // sign, round 2 gives 2 * 0.618 = 1.236, so 0.236 of the width, and round 3 gives 0.854.
      const float round = float(core::Time::Now()) / seconds + float(i) / count;
      const float life = std::fmod(round, 1.f),
                  place = std::fmod((std::floor(round) + float(i)) * 0.618f, 1.f);
      const float x = area.x + area.width * place, y = area.Center().y - (sign ? 0 : fall * life);
      const Color shade = tint.WithAlpha(std::sin(core::kPi * life));
      if (sign)
        painter.Draw({x - size / 2, y - size / 2, size, size}, *sign, shade);
      else
        painter.Box({x - drop / 2, y - drop / 2, drop, drop * 1.4f}, {drop / 2, drop / 2, drop / 2, drop / 2},
                    shade);
    }
  }
};

}  // namespace

GameplayStaminaBarView& GameplayStaminaBarView::Create(core::Transform& parent, bool fromRight) {
  ui::RectTransform& rect = ui::RectTransform::Create("staminaBar", &parent);
  rect.SetSize({Width, Height});
  auto& view = rect.GetObject().Add<GameplayStaminaBarView>();
  view._fromRight = fromRight;

  view._glow = &view.CreateLayer("glow").GetObject().Add<ui::Image>();
  auto& track = view.CreateLayer("track").GetObject().Add<ui::Image>();
  track.GetRect().Fill(-3, -3, -3, -3);
  track.surface = ui::theme::StaminaTrack;

  const auto bar = [&](const char* name) {
    auto& made = view.CreateLayer(name).GetObject().Add<ui::Bar>();
    made.track = ui::Surface(Color::Clear);
    made.inset = 0;
    made.fromRight = fromRight;
    return &made;
  };
  view._bar = bar("bar");
  view._bar->parts = 4;
  view._bar->value = 1;
  view._buff = bar("buff");
  view._buff->filling = ui::theme::BarFilling(ui::theme::Tone::Gold);

  const auto part = [&](const char* name, const ui::Surface& surface) {
    auto& made = view.CreateLayer(name).GetObject().Add<ui::Image>();
    made.surface = surface;
    made.GetObject().SetActive(false);
    return &made;
  };
  view._drink =
      part("energyDrink", ui::Surface(ui::Fill(ui::theme::Rgb(0x8BFFE0), ui::theme::Rgb(0x16B7C7)), 14));
  view._shine = part("shine", ui::Surface(ui::Fill{{0, Color::White.WithAlpha(0)},
                                                   {0.5f, Color::White.WithAlpha(0.85f)},
                                                   {1, Color::White.WithAlpha(0)}}));
  view._shine->surface.fill.angle = 90;
  view._frost = part("frost", ui::Surface(ui::theme::Rgb(0xBDEBFF, 0.55f), 14).Border(3, Color::White));
  const auto sparks = [&](const char* name, core::Transform& stretch) {
    ui::RectTransform& rect = ui::RectTransform::Create(name, &stretch);
    rect.Fill();
    auto& made = rect.GetObject().Add<Sparks>();
    made.takesTouches = false;
    return &made;
  };
  // The bolts are children of the drink's layer, so they cover just its stretch and vanish with
  // it, while the drops span the whole bar.
  sparks("lightning", view._drink->GetTransform())->sign = ui::Sprites::Find("bolt");
  Sparks* const drops = sparks("drops", view.GetTransform());
  drops->tint = kLowGlow;
  view._drops = &drops->GetObject();
  view._icon = &ui::theme::Place(ui::theme::CreateIcon(view, "bolt", 54),
                                 {(Width / 2 - 8) * (fromRight ? 1.f : -1.f), 0}, {54, 54});
  view._icon->GetObject().name = "staminaIcon";
  for (ui::Image* image : {view._glow.Get(), &track, view._drink.Get(), view._shine.Get(), view._frost.Get()})
    image->takesTouches = false;
  view._bar->takesTouches = view._buff->takesTouches = false;
  return view;
}

ui::RectTransform& GameplayStaminaBarView::CreateLayer(std::string name) {
  ui::RectTransform& rect = ui::RectTransform::Create(std::move(name), &GetTransform());
  rect.SetAnchors({0, 0}, {1, 1});
  rect.Fill();
  return rect;
}

// The bar starts full until SetStamina sets the real share. A buffMultiplier of 1 means no buff;
// neither it nor maxStamina may be 0, as SetStamina divides by their quotient.
void GameplayStaminaBarView::Setup(float maxStamina, float buffMultiplier, float rallyStamina) {
  _maxStamina = maxStamina;
  _buffMultiplier = buffMultiplier;
  _rallyStamina = rallyStamina;
  _own = _bar->value = 1;
  _buff->value = 0;
}

void GameplayStaminaBarView::SetStamina(float stamina, float energyDrinkStamina) {
  // Lost stamina comes out of the buff first. With a maximum of 120, a multiplier of 1.2 and a
  // _rallyStamina of 120, base is 100 and buff 20: a stamina of 110 gives 0.1 of gold and a full
  // bar, and 90 gives no gold and 0.9 of the bar.
  const float base = MaxWithoutBuf(), buff = BuffValue();
  _buff->value = core::Clamp01((buff - (_rallyStamina - stamina)) / base);
  Throb(_buff->value > 0);

  // Only the change from no drink to some drink starts the animation; further calls with a
  // positive amount don't restart it. If the very first call has a drink, its share shows at once.
  if (energyDrinkStamina <= 0)
    _awaitsRefill = true;
  else if (std::exchange(_awaitsRefill, false))
    PlayRefill();
  // The drink's stamina is contained in `stamina` and is taken out here to show apart. In the
  // example above, 90 with 30 from a drink leaves 0.6 in _own, and the turquoise part reaches 0.9
  // when _refilled is 1.
  _own = core::Clamp01((std::min(_rallyStamina - buff, stamina) - energyDrinkStamina) / base);
  _bar->value = core::Clamp01(_own + _refilled * energyDrinkStamina / base);
  const float from = _own, to = _bar->value;
  _drink->GetObject().SetActive(to > from);
  _drink->GetRect().SetAnchors({_fromRight ? 1 - to : from, 0}, {_fromRight ? 1 - from : to, 1});
}

// A light runs over the bar when an energy drink begins to work. Then the gained stamina appears.
void GameplayStaminaBarView::PlayRefill() {
  constexpr float wide = 0.3f, seconds = 0.9f, delay = 0.55f, growth = 1;
  _shine->GetObject().SetActive(true);
  core::Tween::Run(*_shine, seconds,
                   [this](float t) {
                     const float at = core::Lerp(-wide, 1, _fromRight ? 1 - t : t);
                     _shine->GetRect().SetAnchors({std::max(at, 0.f), 0}, {std::min(at + wide, 1.f), 1});
                   })
      .Eased(core::Ease::OutCubic)
      .OnEnd([this] { _shine->GetObject().SetActive(false); });
  // SetStamina reads this later in the same call, so the gain is hidden at first. Its growth shows
  // only as SetStamina is called again.
  _refilled = 0;
  core::TweenTo(*this, _refilled, 1, growth).Eased(core::Ease::OutCirc).Delayed(delay);
}

// The icon pulses as long as the buff lasts.
void GameplayStaminaBarView::Throb(bool isWanted) {
  constexpr float seconds = 0.7f, growth = 0.5f;
  if (isWanted == bool(_throbbing)) return;
  const auto show = [this](float t) {
    _icon->GetTransform().SetLocalScale(core::Vector3::One * (1 + growth * std::sin(core::kPi * t)));
  };
  if (isWanted) {
    _throbbing = &core::Tween::Run(*_icon, seconds, show).Eased(core::Ease::Linear).Looped(-1);
  } else {
    _throbbing->Kill();
    // The sine of 0 puts the icon back to its normal size, wherever in the pulse it was stopped.
    show(0);
  }
}

// Below half of the bar the warning is Medium. This also takes back a Low one, so
// SetHandicappedEffect has to come afterwards for Low to stay.
void GameplayStaminaBarView::SetRegularEffect() {
  _bar->filling = ui::theme::StaminaFilling(_own);
  _warning = _own < kMedium ? Warning::Medium : Warning::None;
}

void GameplayStaminaBarView::SetHandicappedEffect() {
  if (_own < kLow) _warning = Warning::Low;
}

// The frost appears with a stroke and disappears when the freeze ends.
void GameplayStaminaBarView::SetFreezeEffect(bool shouldPlay, bool isActive) {
  core::SceneObject& frost = _frost->GetObject();
  // While the frost is hidden, only shouldPlay counts; once it shows, only isActive does.
  frost.SetActive(frost.IsActiveSelf() ? isActive : shouldPlay);
}

void GameplayStaminaBarView::Update() {
  const float step = core::Time::Delta();
  // The trail loses 3 * step of its gap each time: with a step of 0.02, 0.8 over a value of 0.6
  // goes to 0.788. The maximum makes it jump up at once when the value rises, so it never lies
  // below the bar.
  for (ui::Bar* bar : {_bar.Get(), _buff.Get()})
    bar->previous =
        std::max(bar->value, core::Lerp(bar->previous.value_or(bar->value), bar->value, kFollowSpeed * step));

  _drops->SetActive(_warning == Warning::Low);
  const float change = step / kGlowSeconds;
  // Both run between 0 and 1 in 0.4 seconds, so the glow fades in and out, and a change from
  // Medium to Low blends yellow into red.
  _warningStrength = core::MoveTowards(_warningStrength, _warning != Warning::None, change);
  _exhaustion = core::MoveTowards(_exhaustion, _warning == Warning::Low, change);
  _glow->GetObject().SetActive(_warningStrength > 0);
  if (_warningStrength <= 0) return;
  const float swing = core::PingPong(float(core::Time::Now()) / kGlowSeconds, 1) * 2 - 1;
  const Color color = Lerp(kMediumGlow, kLowGlow, _exhaustion);
  _glow->surface = ui::Surface(Color::Clear, 14)
                       .Glow(26, color.WithAlpha((kGlowAlpha + kGlowSwing * swing) * _warningStrength));
}

}  // namespace presentation

#include "presentation/hud/scores/scores_view.h"

#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "engine/ui/sprite.h"
#include "foundation/client/gamepad_input.h"
#include "foundation/client/safe_area.h"
#include "presentation/hud/hold_to_reveal_handler.h"
#include "presentation/hud/messages/capitals.h"
#include "presentation/hud/messages/referee_message_vfx.h"
#include "presentation/hud/scores/equipment_view.h"
#include "presentation/hud/scores/score_change_view.h"
#include "presentation/hud/scores/stamina_bar.h"
#include "presentation/hud/skills/character_skills_hud_view.h"
#include "presentation/hud/skills/signature_move_view.h"
#include "ui/cards/compare_views.h"
#include "ui/sound/button_sound_player.h"
#include "ui/theme/surfaces.h"
#include "ui/theme/widgets.h"

namespace presentation {

using core::Color;
using core::Vector2;
using ui::RectTransform;
namespace theme = ui::theme;

namespace {

constexpr float kPlateTop = 92, kPlateHeight = 98, kPlateWidth = 544, kScoreWidth = 124;
constexpr Color kDeuceLight = theme::Tone::Violet.light, kDeuceDark = theme::Tone::Violet.dark;

// Places a widget by its distance from the upper left corner of the home side's band. The other side mirrors
// it.
template <class T>
T& At(T& widget, bool isVisitor, Vector2 middle, Vector2 size) {
  return theme::Pin(widget, {isVisitor ? 1.f : 0, 1}, {isVisitor ? -middle.x : middle.x, -middle.y}, size);
}

RectTransform& FillingChild(std::string name, core::Transform& parent) {
  RectTransform& rect = RectTransform::Create(std::move(name), &parent);
  rect.SetAnchors({0, 0}, {1, 1});
  rect.Fill();
  return rect;
}

}  // namespace

GameplayScoresView& GameplayScoresView::Create(core::Transform& parent) {
  RectTransform& rect = FillingChild("GameplayScoresView", parent);
  auto& view = rect.GetObject().Add<GameplayScoresView>();
  constexpr float gap = 12;  // between a camera hole and the plates
  auto& safe = rect.GetObject().Add<foundation::SafeArea>();
  safe.top = {.enabled = true, .safeAreaExtraOffset = gap - kPlateTop};
  safe.Fit();
  ui::Image& shade = theme::CreatePanel(view, {0, 380}, theme::HudShade);
  shade.GetRect().SetAnchors({0, 1}, {1, 1});
  shade.GetRect().SetPivot({0.5f, 1});
  shade.GetRect().SetOffset({});
  shade.takesTouches = false;
  shade.GetObject().name = "shade";
  auto& edge = shade.GetObject().Add<foundation::SafeArea>();
  edge.top.reverse = true;  // the shade begins at the screen's edge
  edge.Fit();
  view._shade = &shade;
  view._sides = {view.CreateSide(false), view.CreateSide(true)};

  view._forfeitButton = &theme::CreateIconButton(view, "flag");
  At(*view._forfeitButton, true, {82, 536}, {84, 84});
  view._forfeitButton->GetObject().Get<ui::Image>()->surface =
      ui::Surface(theme::Shade.WithAlpha(0.62f), 24).Border(3, Color::White.WithAlpha(0.22f));
  view._forfeitButton->Clicked.Add<&GameplayScoresView::OnForfeit>(&view);
  view.HideForfeit();
  view.CreateBanner();
  view._refereeMessage = &RefereeMessageVFX::Create(view.GetTransform());
  return view;
}

GameplayScoresView::Side GameplayScoresView::CreateSide(bool isVisitor) {
  Side side;
  RectTransform& band = FillingChild(isVisitor ? "opponent" : "player", GetTransform());
  side.band = &band;
  const float middle = kPlateTop + kPlateHeight / 2;
  const auto quiet = [](ui::Image& image) { image.takesTouches = false; };

  side.plate = &At(theme::CreatePanel(band, {}, theme::HudPlate(isVisitor)), isVisitor,
                   {kPlateWidth / 2, middle}, {kPlateWidth, kPlateHeight});
  side.plate->GetObject().name = "plate";
  quiet(*side.plate);
  quiet(At(theme::CreatePanel(band, {}, theme::HudScorePlate(isVisitor)), isVisitor, {482, middle},
           {kScoreWidth, kPlateHeight}));
  side.score = &At(theme::CreateText(band, "0", theme::Number(96)), isVisitor, {482, middle},
                   {kScoreWidth, kPlateHeight});
  side.score->GetObject().name = "score";

  const auto align = isVisitor ? ui::Align::Right : ui::Align::Left;
  side.name = &At(theme::CreateText(band, "", theme::Caption(ToneOf(!isVisitor), 36).At(align)), isVisitor,
                  {184, 122}, {280, 48});
  side.name->GetObject().name = "name";

  side.trophies = &FillingChild("trophies", band);
  side.trophyIcon = &At(theme::CreateIcon(*side.trophies, "trophy", 42), isVisitor, {62, 164}, {42, 42});
  side.trophyCount = &At(theme::CreateText(*side.trophies, "", theme::Strong(theme::PaleGold, 32).At(align)),
                         isVisitor, {190, 164}, {200, 40});
  side.serveDot = &At(theme::CreateIcon(band, "serve_dot", 42), isVisitor, {372, middle}, {42, 42});
  side.serveDot->GetObject().SetActive(false);

  side.stamina = &GameplayStaminaBarView::Create(band, isVisitor);
  At(*side.stamina, isVisitor, {250, 218}, {GameplayStaminaBarView::Width, GameplayStaminaBarView::Height});
  RectTransform& skills = RectTransform::Create("skills", &band);
  skills.SetAnchors({isVisitor ? 1.f : 0, 1}, {isVisitor ? 1.f : 0, 1});
  skills.SetPivot({isVisitor ? 1.f : 0, 0.5f});
  skills.SetSize({480, 64});
  skills.SetOffset({isVisitor ? -40.f : 40, -269});
  skills.GetObject().Add<ui::Row>(
      ui::StackStyle{.spacing = 14, .align = isVisitor ? 1.f : 0, .reversed = isVisitor});
  side.signatureMove = &GameplaySignatureMoveView::Create(skills, !isVisitor);
  side.characterSkills = &GameplayCharacterSkillsHUDView::Create(skills, isVisitor);
  side.equipment = &GameplayEquipmentView::Create(band, skills, isVisitor);
  return side;
}

void GameplayScoresView::Setup(const Player& home, const Player& visitor) {
  for (const auto& [side, player] : {std::pair(&_sides[0], &home), {&_sides[1], &visitor}}) {
    side->name->SetTags(false);
    side->name->SetText(player->Name);
    side->trophyCount->SetText(std::to_string(player->Trophies));
    if (player->IsOnGrandTour) side->trophyIcon->sprite = ui::Sprites::Find("crown");
  }
}

const theme::Tone& GameplayScoresView::ToneOf(bool isHome) const {
  return isHome != _swapPlayersColors ? theme::Tone::Player : theme::Tone::Opponent;
}

void GameplayScoresView::SwapPlayersColors(bool swapped) {
  _swapPlayersColors = swapped;
  for (const bool isHome : {false, true}) {
    const Side& side = _sides[isHome ? 0 : 1];
    DressPlate(*side.plate, *side.name, ToneOf(isHome));
  }
}

void GameplayScoresView::SetupScore(const std::string& homeScore, const std::string& visitorScore) {
  constexpr float large = 96, small = 68;
  for (const auto& [side, score] : {std::pair(&_sides[0], &homeScore), {&_sides[1], &visitorScore}}) {
    side->score->SetSize(score->size() < 2 ? large : small);
    side->score->SetText(*score);
  }
}

void GameplayScoresView::SetService(bool isHome) {
  _sides[0].serveDot->GetObject().SetActive(isHome);
  _sides[1].serveDot->GetObject().SetActive(!isHome);
}

void GameplayScoresView::SetScoresVisible(bool visible) {
  _shade->GetObject().SetActive(visible);
  for (const Side& side : _sides) side.band->GetObject().SetActive(visible);
}

void GameplayScoresView::SetTrophiesVisible(bool visible) {
  for (const Side& side : _sides) side.trophies->GetObject().SetActive(visible);
}

void GameplayScoresView::SetupForfeitButton(std::function<void()> forfeitCallback) {
  _onForfeit = std::move(forfeitCallback);
  _forfeitButton->GetObject().SetActive(true);
}
void GameplayScoresView::HideForfeit() { _forfeitButton->GetObject().SetActive(false); }
void GameplayScoresView::OnForfeit() {
  ui::ButtonSoundPlayer::PlaySound(ui::ButtonSoundType::Default);
  if (_onForfeit) _onForfeit();
}

float GameplayScoresView::TopHudScreenHeightRatio() const {
  return 1 - BandHeight / ui::Canvas::ScreenSize().y;
}

void GameplayScoresView::SetupOpponentStatsOnHold(const ui::ItemAttributes& player,
                                                  const ui::ItemAttributes& opponent, float slowdownFactor,
                                                  std::function<void(float)> onStatsHeld) {
  if (_opponentStatsCompare) return;
  _opponentStatsCompare = &ui::PanelCompareStatsView::Create(*this);
  _opponentStatsCompare->SetupAttributes(player, opponent, slowdownFactor);
  const auto show = [panel = _opponentStatsCompare](bool shown) {
    if (panel) panel->GetObject().SetActive(shown);
  };
  show(false);
  ui::Text& name = *_sides[1].name;
  name.takesTouches = true;
  name.touchMargin = 24;
  _opponentStatsHold = &name.GetObject().Add<HoldToRevealHandler>();
  _opponentStatsHold->Setup([show] { show(true); },
                            [show, onStatsHeld = std::move(onStatsHeld)](float seconds) {
                              show(false);
                              onStatsHeld(seconds);
                            });
}

void GameplayScoresView::Update() {
  if (!_opponentStatsHold) return;
  const input::Gamepad* gamepad = foundation::GamepadInput::Current();
  // A gamepad that is unplugged also lets go.
  const bool isHeld = gamepad && gamepad->IsDown(input::GamepadButton::North);
  if (std::exchange(_isHeldByGamepad, isHeld) == isHeld) return;
  isHeld ? _opponentStatsHold->Press() : _opponentStatsHold->Release();
}

void GameplayScoresView::PlayEnterAnimation() {
  for (const Side& side : _sides) side.equipment->PlayEnterAnimation();
}
void GameplayScoresView::HideEquipmentNames() {
  for (const Side& side : _sides) side.equipment->HideNames();
}

void GameplayScoresView::Show2ndServeMessage() {
  _refereeMessage->ShowMessageAnimated(ui::Localizer::Localize("referee_message_2ndserve"));
}

void GameplayScoresView::CreateBanner() {
  constexpr float height = 118, top = 334;
  _banner = &RectTransform::Create("banner", &GetTransform());
  _banner->SetAnchors({0, 1}, {1, 1});
  _banner->SetPivot({0.5f, 1});
  _banner->SetSizeDelta({0, height});
  _banner->SetOffset({0, -top});
  auto& group = _banner->GetObject().Add<ui::Group>();
  group.takesTouches = false;
  group.alpha = 0;
  _bannerStrip = &theme::CreatePanel(*_banner, {}, ui::Surface());
  _bannerStrip->GetRect().SetAnchors({0, 0}, {1, 1});
  _bannerStrip->GetRect().Fill();
  for (const float edge : {0.f, 1.f}) {
    constexpr Color gold = theme::Rgb(0xFFD23A), light = theme::Rgb(0xFFF3A8);
    ui::Image& line = theme::CreatePanel(
        *_banner, {},
        ui::Surface(ui::Fill({{0, gold.WithAlpha(0)}, {0.5f, light}, {1, gold.WithAlpha(0)}}, 90)));
    line.GetRect().SetAnchors({0, edge}, {1, edge});
    line.GetRect().SetSizeDelta({0, 7});
    line.GetRect().SetOffset({});
  }
  _bannerText = &theme::CreateTitle(*_banner, "", 96);
  _bannerText->look.fill = {Color::White, theme::Rgb(0xFFF0A0)};
  _banner->GetObject().SetActive(false);
}

void GameplayScoresView::Announce(std::string_view textKey, const Color& light, const Color& dark) {
  _bannerStrip->surface.fill = ui::Fill(
      {{0, dark.WithAlpha(0)}, {0.16f, dark}, {0.5f, light}, {0.84f, dark}, {1, dark.WithAlpha(0)}}, 90);
  ui::Localizer::ApplyLocalization(_bannerText.Get(), InCapitals(textKey));
  _shouldAnnounceMatchPoint = true;
}

void GameplayScoresView::ShowMatchPointMessage(bool fromPlayer) {
  const theme::Tone& tone = ToneOf(fromPlayer);
  Announce("match_point_text", tone.light, tone.dark);
}
void GameplayScoresView::ShowDeuceMessage() { Announce("deuce_text", kDeuceLight, kDeuceDark); }

void GameplayScoresView::OnScoreChangeEnd() {
  if (!std::exchange(_shouldAnnounceMatchPoint, false)) return;
  constexpr float seconds = 2.2f, edge = 0.12f;  // `edge`: the share of the time to fade in, and to fade out
  _banner->GetObject().SetActive(true);
  core::Tween::Run(*_banner, seconds,
                   [this](float t) {
                     auto& group = *_banner->GetObject().Get<ui::Group>();
                     group.alpha = core::Clamp01(std::min(t, 1 - t) / edge);
                     const float pop = 1 + 0.25f * (1 - core::Clamp01(t / edge));
                     _bannerText->GetTransform().SetLocalScale({pop, pop, 1});
                   })
      .Eased(core::Ease::Linear)
      .OnEnd([this] { _banner->GetObject().SetActive(false); });
}

void GameplayScoresView::SetupHome(float maxStamina, float buffMultiplier, float rallyStamina) {
  _sides[0].stamina->Setup(maxStamina, buffMultiplier, rallyStamina);
}
void GameplayScoresView::SetHomeStamina(float homeStamina, float energyDrinkStamina) {
  _sides[0].stamina->SetStamina(homeStamina, energyDrinkStamina);
  _sides[0].stamina->SetRegularEffect();
}
void GameplayScoresView::SetHomeHandicap() { _sides[0].stamina->SetHandicappedEffect(); }
void GameplayScoresView::SetupHomeFreeze(bool shouldPlay, bool isActive) {
  _sides[0].stamina->SetFreezeEffect(shouldPlay, isActive);
}
void GameplayScoresView::SetupAway(float maxStamina, float buffMultiplier, float rallyStamina) {
  _sides[1].stamina->Setup(maxStamina, buffMultiplier, rallyStamina);
}
void GameplayScoresView::SetAwayStamina(float awayStamina, float energyDrinkStamina) {
  _sides[1].stamina->SetStamina(awayStamina, energyDrinkStamina);
  _sides[1].stamina->SetRegularEffect();
}
void GameplayScoresView::SetAwayHandicap() { _sides[1].stamina->SetHandicappedEffect(); }
void GameplayScoresView::SetupAwayFreeze(bool shouldPlay, bool isActive) {
  _sides[1].stamina->SetFreezeEffect(shouldPlay, isActive);
}

}  // namespace presentation

/*
 * Plays the animation that shows a player's tournament result and prize bag, and takes the claim.
 * On bracket updates the controller turns the current rank into a Result, and the view rebuilds
 * the bag and repaints if it differs. Two clocks drive the view: _waited runs from the start,
 * _second only while there is a result. ShowFilm derives the picture from them, so skipping just
 * moves them on. Sounds and confetti are one-time events instead: Update fires them when _second
 * crosses their moment, and Skip or SetResult starts the celebration if that moment was jumped
 * over.
 */
#include "ui/screens/tournament/reward_view.h"

#include "assets/characters/look.h"
#include "assets/factories/item_assets_factory.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/ui/canvas.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/player/metagame_player_titles_cache.h"
#include "ui/kit/loading_notice.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/metagame_util.h"
#include "ui/screens/rewards/bag_model.h"
#include "ui/screens/rewards/fitted_body.h"
#include "ui/screens/rewards/stage_view.h"
#include "ui/screens/tournament/celebrating_champion.h"
#include "ui/screens/tournament/celebration_stage.h"
#include "ui/screens/tournament/prize_list.h"
#include "ui/screens/tournament/tournament_header.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

using core::Color;
using core::Ease;
using core::Vector2;
using core::Vector3;
using metagame::RoundEndState;

namespace {

constexpr float kLastToCelebrate = 10;  // worse places get a quiet screen
constexpr float kPatience = 2;          // seconds until the player can leave, even without a result
constexpr float kDustSeconds = 0.7f;    // until the dust has settled
constexpr Vector2 kCup{516, 640}, kFeet{516, 1850};

Vector2 At(Vector2 place) { return CelebrationStage::At(place); }

}  // namespace

// When each part begins, in seconds, and where the bag and the light are.
struct TournamentRewardView::Film {
  float light, words, bag, plate, claim;
  Vector2 ground;                  // below the bag
  float meter;                     // layout units per metre of the bag
  CelebrationStage::Light around;  // the cup or the bag
};

// Chooses by the current result, so a later result can switch films while _second runs on. Rank 1
// in the Final state gives winner, with the bag at 1.2 s; rank 10, or rank 1 in another state,
// gives placed, with the bag at 0.2 s; rank 11 gives others, as does having no result yet.
const TournamentRewardView::Film& TournamentRewardView::GetFilm() const {
  static constexpr Film winner{.light = 0.6f,
                               .words = 0.6f,
                               .bag = 1.2f,
                               .plate = 1.6f,
                               .claim = 1.8f,
                               .ground = {870, 1946},
                               .meter = 470,
                               .around = {kCup, 0.68f, 0.95f}},
      placed{.light = 0.42f,
             .words = 0,
             .bag = 0.2f,
             .plate = 0,
             .claim = 0.6f,
             .ground = {562, 1828},
             .meter = 790,
             .around = {{562, 1400}, 0.5f, 0.75f}};
  static constexpr Film others = [] {
    Film film = placed;
    film.meter = 635;
    film.around = {{562, 1440}, 0, 0.2f};
    return film;
  }();
  if (!_result || _result->Rank > kLastToCelebrate) return others;
  return _result->HasWonCup() ? winner : placed;
}

// All parts are built before SetCustomization and ShowFilm, because these use the logo, texts,
// plate, dust and claim room without null checks. The two calls give the view its first picture
// before a look or result exists.
TournamentRewardView& TournamentRewardView::Create() {
  auto& view = ui::Canvas::Create("TournamentRewardView").GetObject().Add<TournamentRewardView>();
  view._stage = &CelebrationStage::Create(view);
  view.BuildScene(view._stage->Scene());
  view.BuildWords(CelebrationStage::CreateBody(view));
  CreateTouchButton(view).Clicked.Add<&TournamentRewardView::Skip>(&view);
  view._claimRoom = &RectTransform::Create("ClaimRoom", &CelebrationStage::CreateBody(view));
  view._claimRoom->SetSize({640, 160});
  view._claimRoom->SetOffset(At({562.5f, 2286}));
  AnimatedButton& claim =
      CreateTextButton(*view._claimRoom, "Claim", "tournaments_claim", theme::ButtonStyle::Green);
  theme::RectOf(claim).Fill();
  theme::Dress(theme::CaptionOf(claim), theme::Caption(theme::ButtonStyle::Green, 72));
  claim.Clicked.Add<&TournamentRewardView::Claim>(&view);
  view.SetCustomization({});
  view.ShowFilm();
  return view;
}

void TournamentRewardView::BuildScene(RectTransform& scene) {
  _bagShadow = &theme::CreateIcon(scene, "glow");
  _bagShadow->preserveAspect = false;
  _bagShadow->GetObject().SetActive(false);
  for (int i = 0; i < 8; ++i) {
    _dust.emplace_back(&theme::CreateIcon(scene, "puff"));
    _dust.back()->GetObject().SetActive(false);
  }
  _bagRoom = &RectTransform::Create("BagRoom", &scene);
}

void TournamentRewardView::BuildWords(theme::Parent body) {
  _logo = &theme::Place(TournamentLogoView::Create(body, TournamentPlace::TournamentReward), At({562, 212}),
                        TournamentLogoView::Size);
  _cupName = &theme::Place(theme::CreateText(body, "", theme::Title(62)), At({562, 122}), {1000, 90});
  _caption = &theme::Place(theme::CreateText(body, "", theme::Title(60)), At({562, 540}), {1000, 90});
  _place = &theme::CreateText(body, "");
  _place->GetObject().name = "Place";
  _plate = &theme::Place(CelebrationStage::CreatePlate(body), At({562, 2076}), {520, 92});
  _plate->GetObject().name = "Title";
  RectTransform& waiting = RectTransform::Create("Waiting", &body.transform);
  waiting.SetSize({900, 600});
  waiting.SetOffset(At({562, 680}));
  _loading = &LoadingNotice::Create(waiting);
  _loading->ShowLoading();
}

void TournamentRewardView::SetCustomization(const TournamentAssets& assets) {
  _assets = assets;
  _logo->SetCustomization(assets);
  Paint();
}

// Runs for a new look and for a new result, as the colours depend on both. It also overwrites the
// alpha that ShowFallingBag animates on shadow and dust; the next ShowFilm sets that again.
void TournamentRewardView::Paint() {
  const CupColors colors(_assets);
  const bool isQuiet = _result && _result->Rank > kLastToCelebrate;
  _stage->SetColors(colors, isQuiet ? 0.5f : 0);
  _bagShadow->color = Lerp(colors.Shade, theme::Shade, 0.4f);
  if (_champion) _champion->SetShade(_bagShadow->color);
  for (const auto& puff : _dust) puff->color = Lerp(colors.Sun, Color::White, 0.55f);
  const Color line = Lerp(colors.Shade, theme::Shade, 0.2f);
  _plate->surface.Shadow(4, 8, line.WithAlpha(0.55f));
  for (Text* words : {_cupName.Get(), _caption.Get()}) {
    words->look.fill = _assets.RewardLabelsColor;
    words->look.outlineColor = words->look.shadowColor = line;
  }
  _logo->SetOutline(line);
  // Last, because ShowWords copies the outline and shadow colours that _caption has just been
  // given.
  if (_result) ShowWords();
}

void TournamentRewardView::SetResult(const Services& services, const Result& result) {
  // An equal result leaves at once, so repeated bracket updates neither rebuild the bag nor
  // disturb the animation.
  if (_result == result) return;
  if (!_result) _second = 0;  // the film begins with the first result
  _result = result;
  _audio = services->MetagameAudio;
  _loading->Hide();
  if (_champion && !result.HasWonCup()) {  // a late match of another player cost the cup
    _champion->GetObject().DestroyNow();
    _stage->HideConfetti();
    _audio->StopCupWon();
  }
  if (!_champion && result.HasWonCup()) {
    const metagame::Deck& deck = services->Caches->PlayerInventoryCache->ActiveDeck();
    _champion = &CelebratingChampion::CreateWithCup(_stage->Scene(),
                                                    services->ItemAssets->GetLook(deck.ItemIds(), deck.Skin));
    theme::RectOf(*_champion).SetOffset(At(kFeet));
    _champion->GetTransform().SetAsFirst();
    // Update celebrates only in a frame in which _second crosses the light's moment. If a later
    // result brings the cup at 3 s, with the light due at 0.6 s, that frame is gone and the
    // celebration has to start here. After a first result _second is 0, and Update does it.
    if (_second >= GetFilm().light) {
      _champion->Hold();
      Celebrate();
    }
  }
  ShowBag(services);
  Paint();
  ShowFilm();
}

// Replaces the bag with its whole stage, since a new result may bring another bag or scale. At 470
// units per metre the room is 705 by about 1234 units. Needs _result, which also decides the film.
void TournamentRewardView::ShowBag(const Services& services) {
  if (_bagStage) _bagStage->GetObject().DestroyNow();
  const float meter = GetFilm().meter;
  _bagRoom->SetSize(Vector2{1.5f, 2.626f} * meter);
  _bagStage = &StageView::Create(*_bagRoom);
  _bag = &BagModel::Create(*_bagStage, *services->BagAssets, _result->Bag);
}

// Sets every part for both outcomes, because a later result can turn a winner into a placed player
// or the reverse. Needs a result, and the colours from Paint. A winner sees the cup's name only
// when the look has no logo image.
void TournamentRewardView::ShowWords() {
  const bool hasWon = _result->HasWonCup(), isQuiet = _result->Rank > kLastToCelebrate;
  const bool hasLogo = !_assets.LogoAt(TournamentPlace::TournamentReward).LogoImage.empty();
  _logo->GetObject().SetActive(!hasWon || hasLogo);
  _logo->GetTransform().SetLocalScale(Vector3::One * (hasWon ? 0.6f : 1.f));
  theme::RectOf(*_logo).SetOffset(At({562, hasWon ? 110.f : 212.f}));
  _cupName->GetObject().SetActive(hasWon && !hasLogo);
  _caption->GetObject().SetActive(!hasWon);
  _plate->GetObject().SetActive(hasWon && !_result->TitleKey.empty());
  theme::Lettering letters = theme::GoldTitle(hasWon ? 196 : isQuiet ? 180 : 220);
  if (isQuiet) {
    letters.look.fill = Fill(Color::White, Lerp(CupColors(_assets).Sun, Color::White, 0.7f));
    letters.look.outlineColor = _caption->look.outlineColor;
    letters.look.shadowColor = _caption->look.shadowColor;
  }
  theme::Dress(*_place, letters);
  theme::Place(*_place, At({562, hasWon ? 268.f : 684.f}), {1060, 260});
  if (!hasWon) {
    Localizer::ApplyLocalization(_caption.Get(), _result->State == RoundEndState::Qualified
                                                     ? "tournaments_qualified_place"
                                                     : "tournaments_final_place");
    _place->SetText(MetagameUtil::FormatOrdinal(_result->Rank));
    return;
  }
  Localizer::ApplyLocalization(_place.Get(), ToUpper(Localizer::Localize("tournaments_cup_winner")));
  LocalizedString name =
      ToUpper(Localizer::Localize(_assets.LogoAt(TournamentPlace::TournamentReward).LogoText));
  std::ranges::replace(name.Text, '\n', ' ');
  Localizer::ApplyLocalization(_cupName.Get(), name);
  if (!_result->TitleKey.empty())
    Localizer::ApplyLocalization(&theme::CaptionOf(*_plate), "tournaments_title_prize",
                                 {Localizer::Localize(_result->TitleKey)});
}

void TournamentRewardView::Update() {
  const float before = _second;
  _waited += core::Time::Delta();
  if (_result) _second += core::Time::Delta();
  // True in a frame whose step crosses the moment: with the light at 0.6 s, a step from 0.59 to
  // 0.61 passes and the next does not. Without a result _second stands still and nothing passes,
  // so the code behind these tests can use _result and _audio.
  const auto passes = [&](float second) { return before < second && _second >= second; };
  if (_champion && passes(GetFilm().light)) Celebrate();
  constexpr float whistling = 0.09f;  // seconds; the bag is heard before it is seen
  if (passes(GetFilm().bag - whistling)) {
    const std::string type = _result->Bag ? _result->Bag->BagType : "";
    _audio->PlayBagFalling(core::ParseIgnoringCase<BagTypeSwitch>(type).value_or(BagTypeSwitch::Common));
  }
  ShowFilm();
}

void TournamentRewardView::Celebrate() {
  _stage->ThrowConfetti();
  _audio->DimMusic();
  _audio->PlayCupWon();
}

void TournamentRewardView::OnDestroy() {
  // _audio arrives with the first result; a view closed earlier has no sound to stop and no music
  // to bring back.
  if (!_audio) return;
  _audio->StopCupWon();
  _audio->StopBagFalling();
  _audio->UnDimMusic();
}

// Sets the picture for the current clocks and remembers nothing between calls, so it can run each
// frame and also right after a jump or a new result.
void TournamentRewardView::ShowFilm() {
  const Film& film = GetFilm();
  const auto part = [&](float from, float seconds) { return core::Clamp01((_second - from) / seconds); };
  const auto spring = [&](float from, float seconds) {
    return Vector3::One * core::Evaluate(Ease::OutBack, part(from, seconds));
  };
  const bool isKnown = _result.has_value();
  // With a champion the approach runs from 0.25 s to 0.6 s and ends just as the winner's light
  // begins; without one it is complete from the start.
  _stage->Approach(_champion ? core::SmoothStep(0, 1, part(0.25f, 0.35f)) : 1);
  _stage->Shine(film.around, isKnown ? part(film.light, 0.25f) : 0, _second);

  _place->GetObject().SetActive(isKnown);
  _place->GetTransform().SetLocalScale(spring(film.words, 0.4f));
  _cupName->color.a = part(film.words, 0.2f);
  _plate->GetTransform().SetLocalScale({core::Evaluate(Ease::OutCubic, part(film.plate, 0.25f)), 1, 1});
  if (_bag) ShowFallingBag(_second - film.bag);

  // The button comes by whichever clock is ahead. A placed result that arrives after 1 s offers it
  // at 1.6 s, which is 0.6 s into the film. Without a result, -1 keeps that side out and the 2 s
  // of patience decide. From 0 on, the same value drives the button's growth.
  const float offered = std::max(_waited - kPatience, isKnown ? _second - film.claim : -1);
  _claimRoom->GetObject().SetActive(offered >= 0);
  _claimRoom->SetLocalScale(
      Vector3::One * core::Lerp(0.7f, 1, core::Evaluate(Ease::OutBack, core::Clamp01(offered / 0.25f))));
}

void TournamentRewardView::ShowFallingBag(float second) {
  constexpr float falling = 0.24f, height = 2100;
  const Film& film = GetFilm();
  const float fallen = core::Clamp01(second / falling), since = second - falling;
  // Falls with constant acceleration: after 0.12 s, half of the time, the bag is still 1575 of
  // 2100 units up. since stays negative until it lands.
  const float above = height * (1 - fallen * fallen);
  const bool isThere = second > 0;
  _bagRoom->GetObject().SetActive(isThere);
  _bagShadow->GetObject().SetActive(isThere);
  for (const auto& puff : _dust) puff->GetObject().SetActive(since > 0 && since < kDustSeconds);
  if (!isThere) return;
  constexpr float landing = 0.6f, turned = 24;
  static const assets::BagFilm usual;
  assets::BagPose pose;
  // Squash is 1.06 in the air. On landing the cosine starts at 1, which gives 0.8, and then swings
  // around 1 with fading strength. After 0.6 s less than 0.004 of the swing is left, so the idle
  // loop can take over.
  if (since < landing)
    pose.Squash = since < 0 ? 1.06f : 1 - 0.2f * std::exp(-7 * since) * std::cos(20 * since);
  else  // the bag waits to be opened
    pose = BagModel::PoseIn(
        usual, BagSection::ClosedIdle,
        usual.ClosedIdle.Start + std::fmod(since - landing, usual.ClosedIdle.End - usual.ClosedIdle.Start));
  pose.Turn = turned;
  _bag->Pose(pose);
  const Vector2 ground = At(film.ground);
  _bagRoom->SetOffset(ground - _bagStage->PlaceOf({}) + Vector2{0, above});
  theme::Place(*_bagShadow, ground + Vector2{0, 4}, Vector2{1.15f, 0.22f} * film.meter);
  _bagShadow->color.a = 0.8f * fallen * fallen;

  for (size_t i = 0; i < _dust.size(); ++i) {  // the dust rolls away on both sides, and thins out
    // Even indices go left and odd ones right; each pair shares a rank from 0 to 3. Low ranks roll
    // far, high ranks climb: at 470 units per metre, rank 0 goes from about 179 to 337 units out,
    // rank 3 only to about 225, but it rises from 47 to about 126.
    const float t = core::Clamp01(since / kDustSeconds), way = 1 - std::exp(-5 * t), rank = float(i / 2);
    const float away = (0.38f + (0.34f - 0.08f * rank) * way) * film.meter, side = i % 2 ? 1.f : -1.f;
    const float up = (0.04f * rank + (0.02f + 0.05f * rank) * way - 0.02f) * film.meter;
    const float size = (0.28f + 0.05f * float(i % 3)) * (0.5f + 0.5f * way) * (1 - 0.6f * t * t) * film.meter;
    theme::Place(*_dust[i], ground + Vector2{side * away, up}, {size, size});
    _dust[i]->GetTransform().SetLocalRotation(core::Quaternion::Euler(0, 0, -side * 40 * way + 50 * rank));
    _dust[i]->color.a = 1 - t * t;
  }
}

// Jumps to the end of the film, or past the wait if there is no result yet. 10 s lies beyond all
// moments of the films; the winner's dust, the latest, is over at 1.2 + 0.24 + 0.7 = 2.14 s.
void TournamentRewardView::Skip() {
  constexpr float end = 10;
  const bool isOver = _result ? _second >= GetFilm().claim : _waited >= kPatience;
  // isOver is tested first, so a touch after the end doesn't reach the guard that Claim shares.
  if (isOver || !_taps.Count()) return;
  _waited = end;
  // The next Update then offers the button, and a result that comes later still plays from its
  // start.
  if (!_result) return;
  const float before = std::exchange(_second, end);
  if (_champion) {
    _champion->Hold();
    // Only if the light's moment was still ahead; otherwise the celebration has already begun.
    if (before < GetFilm().light) Celebrate();
  }
  ShowFilm();
}

void TournamentRewardView::Claim() {
  if (_taps.Count()) ClaimClicked();
}

TournamentRewardViewController::TournamentRewardViewController(
    const Services& services, const metagame::TournamentLeague& league,
    std::shared_ptr<metagame::TournamentBracket> bracket, RoundEndState state,
    const TournamentAssetsPromise& look)
    : ViewControllerImplementation(TournamentRewardView::Create()),
      _services(services),
      _league(league),
      _bracket(std::move(bracket)),
      _state(state),
      _look(look) {
  TView().ClaimClicked.Add<&TournamentRewardViewController::OnClaim>(this);
  // The result is worked out again when the look arrives, because the prize bag is looked up with
  // it. The members that UpdateView reads are initialised by now, so the callback may run at once.
  TView().Own(look->ApplyToCallback([this](const auto& assets) {
    if (assets) TView().SetCustomization(*assets);
    UpdateView();
  }));
}

// Shows what the bracket already holds, then asks for newer standings. Removing the handler before
// adding it keeps a repeated Present from subscribing twice.
void TournamentRewardViewController::Present() {
  UpdateView();
  _bracket->Updated.Remove<&TournamentRewardViewController::UpdateView>(this);
  _bracket->Updated.Add<&TournamentRewardViewController::UpdateView>(this);
  _services->Caches->EventsCache->RefreshTournamentAsync(_bracket->BracketId).Forget();
}

void TournamentRewardViewController::Dismiss() {
  _bracket->Updated.Remove<&TournamentRewardViewController::UpdateView>(this);
}

void TournamentRewardViewController::UpdateView() {
  const int32_t rank = _bracket->PlayerEntry().Rank;
  if (rank < 1) return;  // the standings are on their way
  const metagame::TournamentReward reward = _league.GetReward(rank, _bracket->Round.RoundType);
  TView().SetResult(
      _services,
      {.Rank = rank,
       .State = _state,
       .Bag = FindPrizeBag(_services, _look->AssetOrDefault().get(), _league.Type, reward),
       .TitleKey = _services->Caches->PlayerTitlesCache->GetTitleLocalization(reward.PlayerTitle)});
}

void TournamentRewardViewController::OnClaim() {
  // Set before the screen leaves, so that a listener of Closed can read IsTaken. A second tap
  // finds it true and does nothing.
  if (!std::exchange(_isTaken, true)) SelfDismiss();
}

void TournamentRewardViewController::Destroy() {
  ViewControllerImplementation::Destroy();
  // Raised once, even if Destroy runs again, and after the base class is done.
  if (!std::exchange(_hasClosed, true)) Closed.Raise();
}

}  // namespace ui

#include "ui/screens/endmatch/end_match_view.h"

#include "engine/animation/timeline.h"
#include "engine/core/format.h"
#include "engine/core/routine.h"
#include "engine/ui/canvas.h"
#include "presentation/endmatch/result_parts.h"
#include "presentation/hud/expressions/bubble_position_calculator.h"
#include "presentation/hud/expressions/expression_handler.h"
#include "presentation/hud/expressions/gameplay_emoji_panel_view.h"
#include "presentation/hud/messages/capitals.h"
#include "ui/kit/club_badge_view.h"
#include "ui/kit/currency_animation_behaviour.h"
#include "ui/kit/increment_behaviour.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/metagame_util.h"
#include "ui/screens/endmatch/falling_confetti.h"
#include "ui/screens/endmatch/rematch_button.h"
#include "ui/screens/endmatch/reward_card.h"

namespace ui {

namespace result = presentation::result;
using core::Color;
using core::Vector2;
using core::Vector3;
using theme::Tone;

namespace {

constexpr Vector2 kScreen{1125, 2436}, kPlate{40, 996};
constexpr float kChipsTop = 1704, kChipHeight = 70;  // below the cards
constexpr Color kGold = theme::Rgb(0xFFD23A);
constexpr std::array kButtonTracks{EndMatchTrack::CompareButtonAnimation,
                                   EndMatchTrack::RematchButtonAnimation,
                                   EndMatchTrack::ContinueButtonAnimation};

Surface Glass() {
  return Surface(theme::Night.WithAlpha(0.78f), 31).Border(3, Color::White.WithAlpha(0.16f));
}

std::string WithSign(int32_t change) {
  const char* sign = change < 0 ? "−" : change > 0 ? "+" : "";
  return sign + core::FormatNumber(std::abs(change), "N0");
}

}  // namespace

EndMatchView& EndMatchView::Create() {
  constexpr float depth = 6;
  auto& view = Canvas::Create("EndMatchView", depth).GetObject().Add<EndMatchView>();
  result::CreateShade(view);
  view._confetti = &FallingConfetti::Create(view);
  view.BuildTracks();
  view.BuildRewards();
  view.BuildButtons();
  view._playableDirector = &view.GetObject().Add<animation::Timeline>();
  view._endMatchAnimation = view.CreateTimeline(false);
  return view;
}

void EndMatchView::OnDestroy() {
  for (const auto& flight : _flights)
    if (flight) flight->GetObject().Destroy();
}

void EndMatchView::Place(theme::Parent widget, float x, float y, Vector2 size) {
  RectTransform& rect = *RectTransform::Of(&widget.transform);
  rect.SetAnchors({0.5f, 0}, {0.5f, 0});
  rect.SetSize(size);
  rect.SetOffset({x + (size.x - kScreen.x) / 2, kScreen.y - y - size.y / 2});
}

// The timeline

RectTransform& EndMatchView::Track(EndMatchTrack track) const { return *_tracks.at(size_t(track)); }

void EndMatchView::BuildTracks() {
  for (const core::EnumMember& member : core::Members<EndMatchTrack>()) {
    RectTransform& track = RectTransform::Create(std::string(member.name), &GetTransform());
    track.Fill();
    track.GetObject().SetActive(false);
    _tracks.emplace_back(&track);
  }
}

// The buttons appear once the result, the champion badge and the piggy bank have been shown, but don't wait
// for the last coins.
std::shared_ptr<const animation::TimelineAsset> EndMatchView::CreateTimeline(bool isSaving) {
  const double in = _hasRewards ? 1.2 : 0.8, out = in + 2.2;  // when badge and bank come and go
  const double buttons = isSaving ? out + 0.2 : in + 0.4;
  auto timeline = std::make_shared<animation::TimelineAsset>();
  timeline->duration = buttons + (isSaving ? 0.6 : 0.8);
  for (const core::EnumMember& track : core::Members<EndMatchTrack>())
    timeline->tracks.push_back({.name = std::string(track.name)});
  const core::Ref<EndMatchView> self(this);
  const auto at = [&](double time, EndMatchTrack track, auto play) {
    timeline->tracks.at(size_t(track)).markers.push_back({time, "", [=](auto&) {
                                                            if (self) play(*self);
                                                          }});
  };
  const auto enter = [&](double time, EndMatchTrack track) {
    at(time, track, [=](EndMatchView& view) { view.Enter(track); });
  };
  enter(0, PlayerAvatarAnimation);
  enter(0.3, ScoreAnimation);
  at(1.2, ScoreAnimation, [](EndMatchView& view) { view.PlayWinnerParticles(); });
  enter(0.5, PlayerTrophiesAnimation);
  at(0.9, PlayerTrophiesAnimation, [](EndMatchView& view) { view.PlayTrophiesAnimation(); });
  for (const EndMatchTrack rewards : {RewardsAnimation, ClubSlamRewardsAnimation}) {
    enter(0.6, rewards);
    at(1.2, rewards, [](EndMatchView& view) { view.PlayCoinsAnimation(0.4f); });
  }
  for (const EndMatchTrack track : kButtonTracks) enter(buttons, track);
  for (const EndMatchTrack track : {DuplicateRewardAdsButton, RecoveryFeeAdsButton})
    enter(buttons + 0.4, track);
  if (!isSaving) return timeline;

  const auto leave = [&](EndMatchTrack track, EndMatchTrack what) {
    at(out, track, [=](EndMatchView& view) { view.Leave(what); });
  };
  // On low screens, badge and bank need the chat's place, so the chat only returns with the buttons.
  at(in, ContinueButtonAnimation, [](EndMatchView& view) {
    if (view._chat) view._chat->HideEmojiPanelView();
  });
  at(buttons, ContinueButtonAnimation, [](EndMatchView& view) {
    if (view._chat) view._chat->DisplayEmojiPanelView();
  });
  enter(in, CoinsPiggyBankAnimation);
  leave(CoinsPiggyBankAnimation, CoinsPiggyBankAnimation);
  enter(in, ChampionBadgeInAnimation);
  at(in + 0.4, ChampionBadgeInAnimation, [](EndMatchView& view) { view.ChampionBadgeOnboarding(); });
  leave(ChampionBadgeOutAnimation, ChampionBadgeInAnimation);
  for (const EndMatchTrack bar : {ChampionBadgeProgressBarNormal, ChampionBadgeProgressBarFull,
                                  ChampionBadgeProgressBarOverflow, CoinsPiggyBankAnimation})
    at(in + 0.6, bar, [](EndMatchView& view) { view.ProgressBarPlays(); });
  return timeline;
}

void EndMatchView::PlayAnimation(const std::vector<EndMatchTrack>& tracks, std::function<void()> completed) {
  for (const core::EnumMember& track : core::Members<EndMatchTrack>())
    _playableDirector->SetMuted(track.name, !std::ranges::count(tracks, EndMatchTrack(track.value)));
  ArrangeCards(tracks);
  ArrangeButtons(tracks);
  ShowWhoGaveUp();
  _title->GetTransform().SetLocalScale(Vector3::One * 0.4f);
  core::TweenLocalScale(_title->GetTransform(), Vector3::One, 0.5f).Eased(core::Ease::OutBack);
  _playableDirector->Play(_endMatchAnimation);
  _animationEnd = _playableDirector->Stopped.Add([completed = std::move(completed)](auto&) { completed(); });
}

void EndMatchView::PauseAnimation() { _playableDirector->Pause(); }
void EndMatchView::ResumeAnimation() { _playableDirector->Play(); }

void EndMatchView::Enter(EndMatchTrack track) {
  constexpr float seconds = 0.35f, next = 0.06f;
  RectTransform& parts = Track(track);
  parts.GetObject().SetActive(true);
  float delay = 0;
  for (core::Transform& part : parts.Children()) {
    if (!part.GetObject().IsActiveSelf()) continue;
    part.SetLocalScale(Vector3::One * 0.01f);
    core::TweenLocalScale(part, Vector3::One, seconds).Eased(core::Ease::OutBack).Delayed(delay);
    delay += next;
  }
}

void EndMatchView::Leave(EndMatchTrack track) {
  constexpr float seconds = 0.2f;
  for (core::Transform& part : Track(track).Children())
    core::TweenLocalScale(part, Vector3::Zero, seconds).Eased(core::Ease::InBack).OnEnd([&part] {
      part.GetObject().SetActive(false);
    });
}

// Who played

void EndMatchView::Setup(const EndMatchPlayer& player, const EndMatchPlayer& opponent) {
  Image& plate = result::CreatePlate(Track(PlayerAvatarAnimation));
  Place(plate, kPlate.x, kPlate.y, result::PlateSize);
  for (const bool isOpponent : {false, true}) {
    const EndMatchPlayer& one = isOpponent ? opponent : player;
    _sides[isOpponent].rect = &result::AddPortrait(plate, one.Champion, isOpponent).GetRect();
    result::AddName(plate, one.Name, isOpponent);
  }
}

// Returns the strip below the plate, on the player's own side.
RectTransform& EndMatchView::StripOf(Side& side) {
  if (side.strip) return *side.strip;
  Image& strip = theme::CreatePanel(Track(PlayerAvatarAnimation), {}, Glass());
  strip.takesTouches = false;
  Place(strip, &side == &_sides[0] ? 40 : 568, 1242, {517, 62});
  side.strip = &strip.GetRect();
  return *side.strip;
}

// A player's title beside a club is as wide as its text, but at most half the strip. The club gets the rest.
void EndMatchView::ArrangeStrip(const Side& side) {
  constexpr float margin = 14;
  const float all = side.strip->Size().x;
  const float title = !side.title  ? 0
                      : !side.club ? all
                                   : std::min(std::ceil(side.title->Measure().x) + 2 * margin, all / 2);
  if (side.club) theme::RectOf(*side.club).Fill(margin, 2, title + margin, 2);
  if (side.title) side.title->GetRect().Fill(all - title + margin, 2, margin, 2);
}

void EndMatchView::SetupClubInfo(const Club& player, const Club& opponent) {
  for (const bool isOpponent : {false, true}) {
    const Club& club = isOpponent ? opponent : player;
    if (club && club->Name.empty()) continue;  // this player can't be in a club
    Side& side = _sides[isOpponent];
    auto& view = ClubBadgeAndNameView::Create(StripOf(side), Surface(Color::Clear));
    if (club)
      view.SetupClubInfo(club->Name, club->Badge);
    else
      view.SetupNoClub();
    side.club = &view;
    ArrangeStrip(side);
  }
}

void EndMatchView::SetupTitle(bool isOpponent, const LocalizedString& title) {
  Side& side = _sides[isOpponent];
  side.title = &theme::CreateText(StripOf(side), "", theme::Strong(theme::PaleGold, 34));
  Localizer::ApplyLocalization(side.title.Get(), title);
  ArrangeStrip(side);
}

void EndMatchView::SetupExpressionHandler(int32_t playerId,
                                          std::shared_ptr<presentation::ExpressionHandler> handler,
                                          bool isPlayer) {
  // Places the bubbles beside the portrait, where they cover neither face nor name.
  RectTransform& portrait = *_sides[!isPlayer].rect;
  RectTransform& beside = RectTransform::Create("Bubbles", &portrait);
  beside.SetSize(portrait.Size());
  beside.SetOffset(isPlayer ? Vector2{62, 62} : Vector2{-62, -114});
  const auto place = [&]<class Calculator>(Calculator calculator) {
    calculator.Setup(beside);
    handler->SetPositionCalculator(std::make_shared<Calculator>(std::move(calculator)));
  };
  isPlayer ? place(presentation::RectPlayerBubblePositionCalculator())
           : place(presentation::RectOpponentBubblePositionCalculator());
  handler->SetParent(GetTransform());
  _expressionHandlers[playerId] = std::move(handler);
}
void EndMatchView::ShowEmoji(int32_t playerId, std::string_view emojiId) {
  _expressionHandlers.at(playerId)->SetupEmojiBubble(emojiId);
}
void EndMatchView::ShowSpeech(int32_t playerId, std::string_view speechId) {
  _expressionHandlers.at(playerId)->SetupSpeechBubble(speechId);
}

void EndMatchView::ShowWhoGaveUp() {
  const Result* gaveUp = _myResult.Forfeited         ? &_myResult
                         : _opponentResult.Forfeited ? &_opponentResult
                                                     : nullptr;
  const auto bubbles = gaveUp ? _expressionHandlers.find(gaveUp->PlayerId) : _expressionHandlers.end();
  if (bubbles == _expressionHandlers.end()) return;
  if (gaveUp == &_opponentResult) {  // below the portrait, the bubble would cover the title
    RectTransform& above = *RectTransform::Of(_sides[1].rect->Find("Bubbles"));
    above.SetOffset({-62, 62});
    presentation::RectPlayerBubblePositionCalculator calculator;
    calculator.Setup(above);
    bubbles->second->SetPositionCalculator(
        std::make_shared<presentation::RectPlayerBubblePositionCalculator>(std::move(calculator)));
  }
  bubbles->second->SetupForfeitBubble(Sprites::Find("flag"));
}

// Results

void EndMatchView::SetupCommonResults(const Result& player, const Result& opponent) {
  _myResult = player;
  _opponentResult = opponent;
  _playerWon = player.WonAgainst(opponent);
  if (opponent.IsBot() && opponent.IsCoach(Localizer::Localize("coach").Text)) HideCompareButton();

  _title = &result::CreateTitle(*this, _playerWon);
  RectTransform& score = RectTransform::Create("Score", &Track(ScoreAnimation));
  Place(score, kPlate.x, kPlate.y, result::PlateSize);
  result::AddScore(score, player.Score, false);
  result::AddScore(score, opponent.Score, true);
  result::AddDash(score);
  // Each part grows from its own middle, so the crown has one whose middle is the winner's portrait.
  RectTransform& crown = RectTransform::Create("Crown", &Track(ScoreAnimation));
  const Vector2 portrait = result::PortraitPlace(!_playerWon);
  Place(crown, kPlate.x + portrait.x, kPlate.y - portrait.y, result::PlateSize);
  result::AddCrown(crown, !_playerWon);

  _leaguePoints->GetObject().SetActive(player.LeaguePoints > 0);
  Localizer::ApplyLocalization(&theme::CaptionOf(*_leaguePoints), "end_match_league_points",
                               {MetagameUtil::FormatBigNumber(player.LeaguePoints, 1)});
}

void EndMatchView::SetupNormalMatchResultsView(const Result& player, const Result& opponent,
                                               bool playerIsOnGrandTour, bool opponentIsOnGrandTour,
                                               const EndMatchBag& bag) {
  SetupCommonResults(player, opponent);
  SetupBag(bag);
  SetupRewards();
  SetupTrophies(playerIsOnGrandTour, opponentIsOnGrandTour);
  _winStreak->GetObject().SetActive(player.HasWinStreak);
}

// Places the result lower, so that more of the winner is seen. Of the rewards, only league points are shown.
void EndMatchView::SetupNoRewardsResultsView(const Result& player, const Result& opponent) {
  const float lower = player.LeaguePoints > 0 ? 300 : 400;  // leaves room for a badge or a bank below
  SetupCommonResults(player, opponent);
  _hasRewards = false;
  _endMatchAnimation = CreateTimeline(false);
  _leaguePoints->GetTransform().SetParent(&Track(ScoreAnimation), false);
  for (const EndMatchTrack track : {PlayerTrophiesAnimation, RewardsAnimation})
    for (core::Transform& part : Track(track).Children()) part.GetObject().SetActive(false);
  for (const EndMatchTrack track : {PlayerAvatarAnimation, ScoreAnimation})
    Track(track).SetOffset({0, -lower});
}

void EndMatchView::SetupClubSlamMatchResultsView(const Result& player, const Result& opponent,
                                                 bool hasDoublePoints) {
  SetupCommonResults(player, opponent);
  RectTransform& track = Track(ClubSlamRewardsAnimation);
  _slamPoints = &RewardCard::Create(track, "SlamPointsCard", "star", Tone::Gold);
  _slamPoints->Amount().SetText(WithSign(player.SlamPointsDelta));
  Localizer::ApplyLocalization(&_slamPoints->Foot(), "club_slam_points");
  if (hasDoublePoints) theme::CreateBadge(*_slamPoints, "x2");
  _coins->GetTransform().SetParent(&track, false);
  _poolAmount = std::max(player.SoftCurrencyDelta, 0);
  _coins->Amount().SetText("0");  // counts up as the coins land
  _coins->Foot().SetText(player.PlayerName);
  _coins->GetObject().SetActive(player.SoftCurrencyDelta > 0);
  _leaguePoints->GetTransform().SetParent(&track, false);
  _winStreak->GetObject().SetActive(false);
}

void EndMatchView::HideBag() { _bag->GetObject().SetActive(false); }

void EndMatchView::ShowRetry(const LocalizedString& text) {
  Localizer::ApplyLocalization(&theme::CaptionOf(*_continueButton), text);
}

void EndMatchView::HideCompareButton() { _compareButton->GetObject().SetActive(false); }

// Rewards

void EndMatchView::BuildRewards() {
  _trophies = &RewardCard::Create(Track(PlayerTrophiesAnimation), "TrophiesCard", "trophy", Tone::Gold);
  _coins = &RewardCard::Create(Track(RewardsAnimation), "CoinsCard", "coins", Tone::Player);
  _bag = &RewardCard::Create(Track(RewardsAnimation), "BagCard", "bag", Tone::Common);
  _coins->Icon().GetRect().SetSize({190, 190});
  _coins->Foot().SetTags(false);

  const auto chip = [&](std::string_view icon, float x) -> Image& {
    Image& made = theme::CreateLabel(Track(RewardsAnimation), icon, "", Glass());
    Place(made, x, kChipsTop, {332, kChipHeight});
    return made;
  };
  _winStreak = &chip("flame", 40);
  Localizer::ApplyLocalization(&theme::CaptionOf(*_winStreak), "end_match_win_streak");
  _leaguePoints = &chip("star", 753);
  _leaguePoints->GetObject().name = "LeaguePoints";

  Image& pool = theme::CreateLabel(Track(RewardsAnimation), "coin", "",
                                   Surface(theme::Navy, 30).Border(4, kGold).Shadow(10, 5));
  pool.GetObject().name = "CoinPool";
  Place(pool, 462, 961, {201, 60});
  _pool = &theme::CaptionOf(pool);
}

// Centres the visible cards side by side.
void EndMatchView::ArrangeCards(const std::vector<EndMatchTrack>& tracks) {
  constexpr float width = 332, gap = 24.5f;
  const bool hasStrip = _sides[0].strip || _sides[1].strip;
  const float top = hasStrip ? 1326 : 1290, height = 1686 - top;
  const auto plays = [&](const core::Behaviour& card) {
    return std::ranges::any_of(
        tracks, [&](EndMatchTrack track) { return &Track(track) == card.GetTransform().Parent(); });
  };
  std::vector<core::Behaviour*> shown;
  for (const auto& card : {_trophies, _slamPoints, _coins, _bag})
    if (card && card->GetObject().IsActiveSelf() && plays(*card)) shown.push_back(card.Get());
  const auto inTheMiddle = [](const std::vector<core::Behaviour*>& row, float y, float high) {
    const float all = float(row.size()) * (width + gap) - gap;
    for (size_t i = 0; i < row.size(); ++i)
      Place(*row[i], (kScreen.x - all) / 2 + float(i) * (width + gap), y, {width, high});
  };
  inTheMiddle(shown, top, height);

  // If a video is offered, its button is between the chips below the cards, and the chips keep their places.
  if (_adsButton) return;
  std::vector<core::Behaviour*> chips;
  for (const auto& chip : {_winStreak, _leaguePoints})
    if (chip->GetObject().IsActiveSelf()) chips.push_back(chip.Get());
  inTheMiddle(chips, _hasRewards ? kChipsTop : top, kChipHeight);
}

void EndMatchView::SetupBag(const EndMatchBag& bag) {
  const bool isMissing = !bag.Sprite;
  if (isMissing) {
    _bag->SetTone(Tone::Grey);
    _bag->Icon().color = Color::White.WithAlpha(0.4f);
    Localizer::ApplyLocalization(&_bag->Amount(), "end_match_no_bag");
    _bag->HideFoot();
  } else {
    _bagSprite = bag.Sprite->ApplyToCallback([picture = core::Ref<Image>(&_bag->Icon())](const auto& sprite) {
      if (picture && sprite) picture->sprite = sprite;
    });
    Localizer::ApplyLocalization(&_bag->Amount(), bag.Name);
    if (bag.Tour.Text.empty())
      _bag->HideFoot();
    else
      Localizer::ApplyLocalization(&_bag->Foot(), bag.Tour);
    theme::CreateBadge(*_bag, "1");
  }
  _bag->Amount().SetSize(44);
}

void EndMatchView::SetupRewards() {
  const Result& winner = _playerWon ? _myResult : _opponentResult;
  _poolIsGems = winner.HardCurrencyDelta > 0;  // only tournaments give gems
  // After a tie, both players have lost coins.
  _poolAmount = _poolIsGems ? winner.HardCurrencyDelta : std::max(winner.SoftCurrencyDelta, 0);
  if (_poolIsGems) {
    _coins->Icon().sprite = Sprites::Find("gems");
    theme::IconOf(*_pool->GetTransform().Parent()->GetObject().Get<Image>()).sprite = Sprites::Find("gem");
  }
  if (_poolAmount == 0)
    for (core::Transform* part : {&_coins->GetTransform(), _pool->GetTransform().Parent()})
      part->GetObject().SetActive(false);
  _pool->SetText(core::FormatNumber(_poolAmount, "N0"));
  _coins->SetTone(_playerWon ? Tone::Player : Tone::Opponent);
  _coins->Amount().SetText("0");
  _coins->Foot().SetText(winner.PlayerName);
}

void EndMatchView::SetupTrophies(bool playerIsOnGrandTour, bool opponentIsOnGrandTour) {
  constexpr Vector2 size{150, 190};
  for (const bool isOpponent : {false, true}) {
    const Result& of = isOpponent ? _opponentResult : _myResult;
    Side& side = _sides[isOpponent];
    const bool isOnGrandTour = isOpponent ? opponentIsOnGrandTour : playerIsOnGrandTour;
    RectTransform& place = RectTransform::Create(isOpponent ? "OpponentTrophies" : "PlayerTrophies",
                                                 &Track(PlayerTrophiesAnimation));
    Place(place, isOpponent ? 711 : 225, kPlate.y + 21, size);
    theme::Place(theme::CreateIcon(place, isOnGrandTour ? "crown" : "trophy"), {0, 14}, {76, 76});
    side.trophiesBefore = of.Trophies - of.TrophiesDelta;
    side.trophiesDelta = of.TrophiesDelta;
    const theme::Lettering lettering = theme::Caption(isOpponent ? Tone::Opponent : Tone::Player, 46);
    side.trophies = &theme::Place(theme::CreateText(place, std::to_string(side.trophiesBefore), lettering),
                                  {0, -54}, {150, 58});
  }
  const Side& own = _sides[0];
  _trophies->Amount().SetText(WithSign(own.trophiesDelta));
  _trophies->Foot().SetText(core::FormatNumber(own.trophiesBefore, "N0") + " → " +
                            core::FormatNumber(_myResult.Trophies, "N0"));
  if (playerIsOnGrandTour) _trophies->Icon().sprite = Sprites::Find("crown");
  if (!_playerWon) _trophies->SetTone(Tone::Grey);
}

void EndMatchView::PlayTrophiesAnimation() {
  constexpr float seconds = 0.5f;
  for (const Side& side : _sides)
    if (side.trophies) {
      IncrementBehaviour& pulse = IncrementBehaviour::Of(*side.trophies);
      pulse.StartPlaying();
      core::Tween::Run(
          *side.trophies, seconds,
          [text = side.trophies.Get(), from = side.trophiesBefore, by = side.trophiesDelta](float way) {
            text->SetText(std::to_string(from + int32_t(std::lround(float(by) * way))));
          })
          .OnEnd([&pulse] { pulse.StopPlaying(); });
    }
}

// If the player has won, confetti falls all over the screen, otherwise only on the winner's portrait.
void EndMatchView::PlayWinnerParticles() {
  if (!_playerWon) _confetti->GetTransform().SetParent(_sides[1].rect.Get(), false);
  _confetti->Play();
}

void EndMatchView::PlayCoinsAnimation(float delay) {
  constexpr float seconds = 1;
  core::Tween::Run(*_pool, seconds, [text = _pool.Get(), all = _poolAmount](float way) {
    text->SetText(core::FormatNumber(all - int32_t(std::lround(float(all) * way)), "N0"));
  }).OnEnd([pool = _pool->GetTransform().Parent()] {
    core::TweenLocalScale(*pool, Vector3::Zero, 0.2f).Eased(core::Ease::InBack);
  });
  StartRoutine(
      core::CallAfter(delay, [this] { FlyCoins(_poolAmount, 0, *_pool, _coins->Icon(), _coins->Amount()); }));
}

void EndMatchView::FlyCoins(int32_t amount, int32_t delivered, const core::Behaviour& from,
                            const core::Behaviour& to, Text& counter) {
  if (!_enableCoinsAnimation || amount <= 0) return;
  auto& flight = CurrencyAnimationBehaviour::Create(GetDepth() + 0.5f);
  _flights.emplace_back(&flight);
  const Vector3 origin = from.GetTransform().Position();
  const auto land = [self = core::Ref<EndMatchView>(this), &counter,
                     landed = std::make_shared<int32_t>(delivered)](int32_t share, auto) {
    *landed += share;
    if (!self) return;
    counter.SetText("+" + MetagameUtil::FormatBigNumber(*landed, 1));
    IncrementBehaviour::Of(counter).StartPlaying();
    self->CoinsLanded();
  };
  flight.SetupWithTargetTransform(amount, {origin.x, origin.y}, to.GetTransform(), land);
  flight.SetCompletionCallback(
      [self = core::Ref<EndMatchView>(this), &counter, object = &flight.GetObject()] {
        if (self) IncrementBehaviour::Of(counter).StopPlaying();
        object->Destroy();
      });
  const bool isForPlayer = _playerWon || _slamPoints || &to != &_coins->Icon();
  flight.SetHapticsEnabled(isForPlayer && !_isReplay);
  if (_poolIsGems)
    flight.RunGems();
  else
    flight.RunCoins();
}

// Videos

void EndMatchView::SetupEndMatchAdButtons(const LocalizedString& title, int32_t prize) {
  const EndMatchTrack track = _playerWon ? DuplicateRewardAdsButton : RecoveryFeeAdsButton;
  AnimatedButton& button = CreateTextButton(Track(track), "Ads", "", theme::ButtonStyle::Orange);
  button.OverrideOriginalScale(Vector3::One);
  Place(button, 404, 1690, {316, 106});
  Text& name = theme::CaptionOf(button);
  Localizer::ApplyLocalization(&name, title);
  name.SetSize(36);
  name.GetRect().Fill(82, 50, 18, 8);
  theme::Pin(theme::CreateIcon(button, "play"), {0, 0.5f}, {48, 4}, {64, 64});
  Image& coins = theme::CreateLabel(button, "coin", core::FormatNumber(prize, "N0"), Surface(Color::Clear));
  theme::Pin(coins, {0.5f, 0}, {32, 32}, {200, 44});
  theme::Dress(theme::CaptionOf(coins), theme::Caption(theme::ButtonStyle::Orange, 34));
  button.Clicked.Add<&EndMatchView::AdsClicked>(this);
  _adsButton = &button;
  if (_playerWon) return;
  Image& own =
      theme::CreateLabel(Track(track), "coin", "0", Surface(theme::Navy, 30).Border(4, kGold).Shadow(10, 5));
  own.GetObject().name = "OwnCoins";
  Place(own, 250, 961, {196, 60});
  _ownCoins = &theme::CaptionOf(own);
}

void EndMatchView::HideEndMatchAdsButtons() { _adsButton->GetObject().SetActive(false); }

void EndMatchView::PlayEndMatchAdsFreeCoins(int32_t coins) {
  if (_playerWon)
    FlyCoins(coins, _myResult.SoftCurrencyDelta, *_adsButton, _coins->Icon(), _coins->Amount());
  else
    FlyCoins(coins, 0, *_adsButton, *_ownCoins, *_ownCoins);
}

// Buttons

AnimatedButton& EndMatchView::AddButton(EndMatchTrack track, const char* name, const char* textKey,
                                        const theme::ButtonStyle& style) {
  AnimatedButton& button = CreateTextButton(Track(track), name, "", style);
  Localizer::ApplyLocalization(&theme::CaptionOf(button), presentation::InCapitals(textKey));
  button.OverrideOriginalScale(Vector3::One);  // the button grows as it appears
  return button;
}

void EndMatchView::BuildButtons() {
  using theme::ButtonStyle;
  _compareButton = &AddButton(CompareButtonAnimation, "Compare", "match_history_compare", ButtonStyle::Blue);
  _compareButton->Clicked.Add<&EndMatchView::CompareClicked>(this);
  theme::Pin(theme::CreateIcon(*_compareButton, "swap"), {0.5f, 0.5f}, {-152, 4}, {88, 88});
  theme::CaptionOf(*_compareButton).GetRect().Fill(150, 8, 24, 8);

  _rematchButton = &ui::RematchButton::Create(Track(RematchButtonAnimation));
  Place(*_rematchButton, 572, 1948, {513, 140});
  for (const bool isOpponent : {false, true}) {
    _sides[isOpponent].balloon = &MessageBalloon::Create(*this);
    _sides[isOpponent].balloon->GetObject().name = isOpponent ? "OpponentBalloon" : "PlayerBalloon";
    Place(*_sides[isOpponent].balloon, isOpponent ? 572 : 40, 1804, MessageBalloon::Size);
  }

  _continueButton = &AddButton(ContinueButtonAnimation, "Continue", "end_match_continue", ButtonStyle::Green);
  theme::CaptionOf(*_continueButton).SetSize(92);
  Place(*_continueButton, 40, 2132, {1045, 176});
  _continueButton->Clicked.Add<&EndMatchView::ContinueClicked>(this);
}

// Without a rematch, there are no message balloons: the compare button has the whole width, and the results
// are lower. On low screens, the compare button is then beside the continue button, so that the winner can be
// seen.
void EndMatchView::ArrangeButtons(const std::vector<EndMatchTrack>& tracks) {
  constexpr float balloons = 104, row = 184, foot = 60, low = 2200;
  const bool hasRematch = std::ranges::count(tracks, RematchButtonAnimation) > 0;
  const bool hasCompare =
      _compareButton->GetObject().IsActiveSelf() && std::ranges::count(tracks, CompareButtonAnimation) > 0;
  const bool isLow = theme::RectOf(*this).Size().y < low, isBeside = isLow && !hasRematch;
  Place(*_compareButton, 40, 1948, {hasRematch ? 500.f : 1045.f, 140});
  if (isBeside && hasCompare) {
    Place(*_compareButton, 40, 2132, {440, 176});
    Place(*_continueButton, 504, 2132, {581, 176});
    theme::CaptionOf(*_compareButton).SetSize(50);
    theme::CaptionOf(*_compareButton).GetRect().Fill(124, 8, 30, 8);
    theme::CaptionOf(*_continueButton).SetSize(80);
  }
  for (const Side& side : _sides)
    if (isLow) {
      RectTransform& balloon = theme::RectOf(*side.balloon);
      balloon.SetOffset(balloon.Offset() - Vector2{0, foot});
    }
  if (_chat) {
    constexpr Vector2 size{140, 176};
    constexpr float gap = 24;
    RectTransform& last = theme::RectOf(*_continueButton);
    last.SetSize(last.Size() - Vector2{size.x + gap, 0});
    last.SetOffset(last.Offset() - Vector2{(size.x + gap) / 2, 0});
    const float middle = last.Offset().y - (isLow ? foot : 0);
    _chat->AttachTo(*this, {kScreen.x / 2 - 40 - size.x / 2, middle}, size);
  }
  const float lower = hasRematch ? 0 : balloons + (isBeside || !hasCompare ? row : 0);
  for (const core::EnumMember& member : core::Members<EndMatchTrack>()) {
    const auto track = EndMatchTrack(member.value);
    const float down = (std::ranges::count(kButtonTracks, track) ? 0 : lower) + (isLow ? foot : 0);
    Track(track).SetOffset(Track(track).Offset() - Vector2{0, down});
  }
}

void EndMatchView::SetupChat(presentation::GameplayEmojiPanelView& chat) { _chat = &chat; }

void EndMatchView::ShowMessageBalloon(bool isOpponentSide, const LocalizedString& message) {
  _sides[isOpponentSide].balloon->Show(message);
}

}  // namespace ui

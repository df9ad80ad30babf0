/*
 * Lets a player pick a league in the next tournament, see its costs and prizes, and pay to enter.
 * The view lays out widgets, fills them through setters and raises events; the controller reads
 * caches and configs and decides what to show. A picked league goes through SelectLeague to
 * UpdateLeague, which stores it and refills the terms and prizes, while the view's Updated event
 * drives UpdateView for timers and the button. RequestSignUp lets one attempt run at a time
 * through SignUp, whose steps can each end it. Setting _shownSecond to 0 makes the next UpdateView
 * redo its work.
 */
#include "ui/screens/tournament/sign_up.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/downloader.h"
#include "assets/factories/tour_label.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/format.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/tournament_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/leagues/metagame_leagues_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/shop/metagame_purchase_broker.h"
#include "metagame/social/metagame_player_league_cache.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/metagame_util.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/gems_promotion.h"
#include "ui/screens/common/remote_download_popup.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/shop/buy_coins_popup.h"
#include "ui/screens/tournament/custom_popups.h"
#include "ui/screens/tournament/league_selector.h"
#include "ui/screens/tournament/prize_list.h"
#include "ui/screens/tournament/prize_popup.h"

namespace ui {

using metagame::Tournament;
using metagame::TournamentLeague;
using metagame::TournamentRoundType;
using metagame::TournamentState;
using theme::Tone;

static constexpr const char* kSignUpLocation = "TournamentSignUp";

// The view

TournamentSignUpView& TournamentSignUpView::Create() {
  auto& view = TournamentScreenView::Create<TournamentSignUpView>("TournamentSignUpView");
  view.BuildPanel();
  view.BuildFoot();
  return view;
}

void TournamentSignUpView::BuildPanel() {
  // Heights run down from the panel's top edge, and each block starts from the sum of those above
  // it. The head takes 300, the terms span 320 to 444, the two texts span 460 to 520, and the
  // prizes begin at 534.
  constexpr float head = 300, boxes = 124, below = head + 20;
  Image& band = AddPanelHead(head);
  _leagueSelector = &TournamentLeagueSelectorView::Create(band);
  theme::RectOf(*_leagueSelector).Fill(theme::Gap, 22, theme::Gap, 22);

  // Used for the row of terms and for the blocker, so that both take up the same strip of the
  // panel.
  const auto place = [&](RectTransform& rect) {
    rect.SetAnchors({0, 1}, {1, 1});
    rect.SetOffsets({theme::Gap, -below - boxes}, {-theme::Gap, -below});
  };
  RectTransform& terms = RectTransform::Create("Terms", &Panel());
  place(terms);
  terms.GetObject().Add<Row>(StackStyle{.spacing = 16, .stretch = true});
  const auto box = [&](const char* captionKey) -> Image& {
    Image& made = theme::CreatePanel(terms, {}, Surface(theme::Night.WithAlpha(0.55f), 26));
    made.GetObject().name = captionKey;
    made.takesTouches = false;
    // With no preferred width and equal flexible shares, the boxes come out equally wide however
    // long their captions are.
    made.GetRect().SetHints({.preferred = {0, -1}, .flexible = {1, -1}});
    CreateLocalizedText(made, captionKey, theme::Plain(theme::Rgb(0x9FC4F5), 30).Capitals())
        .GetRect()
        .Fill(16, 72, 16, 10);
    return made;
  };
  const auto amount = [&](const char* captionKey) {
    // SetEntry climbs from the text to this row and then to the box in order to hide the box, so
    // the nesting of box, row and text has to stay as it is.
    RectTransform& row = RectTransform::Create("Amount", &box(captionKey).GetTransform());
    row.Fill(16, 8, 16, 48);
    row.GetObject().Add<Row>(StackStyle{.spacing = 14});
    Image& icon = theme::CreateIcon(row, "coin", 54);
    return Amount{&icon, &theme::CreateText(row, "", theme::Strong(core::Color::White, 46))};
  };
  _entryFee = amount("tournaments_entry_label");
  _matchFee = amount("tournaments_match_fee_label");
  _matchReward = amount("tournaments_match_reward_label");
  _capLevel =
      &theme::CreateText(box("tournaments_cap_label"), "", theme::Strong(core::Color::White, 46).Capitals());
  _capLevel->GetRect().Fill(16, 8, 16, 48);
  _blockedLeague = &TournamentBlockerView::Create(Panel());
  place(theme::RectOf(*_blockedLeague));

  constexpr float caption = below + boxes + 16, captionHeight = 60;
  // The margin is 36 at the panel's outer edges and 10 on either side of the split. The
  // disclaimer, from 0 to 0.5, gets 36 on its left and 10 on its right, and the time left gets the
  // reverse. The lettering is passed by value, so the scale set here stays local.
  const auto words = [&](theme::Lettering lettering, float from, float to) {
    lettering.style.leastScale = 0.5f;
    Text& text = theme::CreateText(Panel(), "", lettering);
    text.GetRect().SetAnchors({from, 1}, {to, 1});
    text.GetRect().SetOffsets({from > 0 ? 10.f : 36.f, -caption - captionHeight},
                              {to < 1 ? -10.f : -36.f, -caption});
    return &text;
  };
  _textRewardsDisclaimer = words(theme::Strong(core::Color::White, 38).At(Align::Left), 0, 0.5f);
  _timeLeft = words(theme::Strong(theme::PaleGold, 34).At(Align::Right), 0.5f, 1);
  _prizes = &TournamentRewardPaginatorScroller::Create(AddPanelRoom("Prizes", caption + captionHeight + 14));
  // OnRound writes to the disclaimer, so that text must exist before this handler is attached.
  _prizes->RoundShown.Add<&TournamentSignUpView::OnRound>(this);
}

void TournamentSignUpView::BuildFoot() {
  constexpr core::Vector2 size{654, 184};
  constexpr float middle = 132;
  _signUpButton = &CreateTextButton(Foot(), "SignUp", "", theme::ButtonStyle::Green);
  theme::Pin(*_signUpButton, {0.5f, 0}, {0, middle}, size);
  _signUpButton->Clicked.Add<&TournamentSignUpView::SignUpClicked>(this);
  _signUpPayment = &theme::Pin(theme::CreateIcon(*_signUpButton, ""), {0, 0.5f}, {90, 6}, {104, 104});

  _timeToOpenRegistration = &theme::Pin(theme::CreateText(Foot(), "", theme::Strong(theme::PaleGold, 34)),
                                        {0.5f, 0}, {0, 252}, {1000, 46});
  _timeToOpenRegistration->GetObject().name = "TimeToOpenRegistration";

  Image& state = theme::CreatePanel(Foot(), {}, theme::DarkPanel);
  state.GetObject().name = "State";
  state.GetRect().Fill(theme::Margin, 40, theme::Margin, 56);
  _stateText = &theme::CreateText(state, "", theme::Strong(core::Color::White, 46).Wrapped());
  _stateText->GetRect().Fill(40, 14, 40, 14);
  // The panel and the sign-up button share the foot, and SetState shows one or the other. Until
  // its first call the panel stays hidden.
  _statePanel = &state.GetObject();
  _statePanel->SetActive(false);
}

// The round's reward label is localized first and then inserted into the disclaimer, so the
// sentence receives finished text and not a key.
void TournamentSignUpView::OnRound(TournamentRoundType round) {
  Localizer::ApplyLocalization(
      _textRewardsDisclaimer.Get(), "sign_up_tournament_rewards",
      {Localizer::Localize(TournamentRewardPaginatorScroller::GetRewardLabelByRound(round))});
}

// Fills the terms and restyles the button for one league. The same widgets serve every league, so
// each property that depends on the cost is set again on each call, or the previous league's look
// would remain.
void TournamentSignUpView::SetEntry(const TournamentLeague& league, bool isForGems, int32_t capLevel) {
  const int32_t entryCost = league.EntryCost;
  const bool isFree = entryCost < 1;
  const auto set = [](const Amount& shown, int32_t amount, const char* icon) {
    // An amount of zero or less hides the icon, but the text is still written.
    shown.icon->GetObject().SetActive(amount > 0);
    shown.icon->sprite = Sprites::Find(icon);
    shown.text->SetText(MetagameUtil::FormatBigNumber(amount, 1));
  };
  const auto setOfMatch = [&](const Amount& shown, int32_t amount, const char* icon) {
    set(shown, amount, icon);
    // Two steps up from the text is the whole box with its caption, so a league without a match
    // fee or reward shows no box for it. The entry box uses plain set instead, because it must
    // stay to say that entry is free.
    shown.text->GetTransform().Parent()->Parent()->GetObject().SetActive(amount > 0);
  };
  const char* const payment = isForGems ? "gem" : "coin";
  set(_entryFee, entryCost, payment);
  // Has to come after set, which has just written the number and would otherwise overwrite the
  // word for free entry.
  if (isFree)
    Localizer::ApplyLocalization(_entryFee.text.Get(), ToUpper(Localizer::Localize("tour_fee_free")));
  setOfMatch(_matchFee, league.MatchRegistrationFee, payment);
  setOfMatch(_matchReward, league.MatchReward, payment);
  // Blue marks an entry that costs gems. A free league in a gem tournament still gets the green
  // button, without an icon.
  const theme::ButtonStyle& style =
      isForGems && !isFree ? theme::ButtonStyle::Blue : theme::ButtonStyle::Green;
  Text& caption = theme::CaptionOf(*_signUpButton);
  theme::Dress(*_signUpButton, style);
  theme::Dress(caption, theme::Caption(style, 72).Capitals());
  // The left margin of 150 keeps the caption clear of the 104-wide payment icon. With free entry
  // the icon is hidden, so 24 on both sides centres the caption.
  caption.GetRect().Fill(isFree ? 24 : 150, 8, 24, 8);
  _signUpPayment->GetObject().SetActive(!isFree);
  _signUpPayment->sprite = Sprites::Find(payment);
  Localizer::ApplyLocalization(&caption, isFree ? Localizer::Localize("free_entry")
                                                : Localizer::Localize("tournaments_entry_fee_button",
                                                                      {core::FormatNumber(entryCost, "N0")}));
  Localizer::ApplyLocalization(_capLevel.Get(), "tournaments_card_level_cap", {capLevel});
}

void TournamentSignUpView::SetTime(const LocalizedString& text) {
  Localizer::ApplyLocalization(_timeLeft.Get(), text);
}

// The controller passes an empty string to clear this line, so the label itself is never switched
// off here.
void TournamentSignUpView::SetTimeToOpenRegistration(const LocalizedString& text) {
  Localizer::ApplyLocalization(_timeToOpenRegistration.Get(), text);
}

void TournamentSignUpView::SetState(TournamentState state) {
  // Indexed by the numeric value of the state, so the order must follow the enum. The assertion
  // notices an added state but not a reordered one. The blank entry is for open registration, when
  // the text is not read.
  static constexpr const char* texts[] = {"tournaments_sign_up_teaser", "", "tournaments_sign_up_closed",
                                          "tournaments_sign_up_finished"};
  static_assert(std::size(texts) == core::MemberCount<TournamentState>());
  const bool isOpen = state == TournamentState::OpenForRegistration;
  // Everything that is neither open nor a teaser counts as over: the header is hidden and the
  // timeline is flagged, while a teaser keeps the header and only swaps the button for the text.
  const bool isOver = !isOpen && state != TournamentState::Teaser;
  _signUpButton->GetObject().SetActive(isOpen);
  _statePanel->SetActive(!isOpen);
  if (!isOpen) Localizer::ApplyLocalization(_stateText.Get(), texts[size_t(state)]);
  Header().SetActive(!isOver);
  Header().Timeline().SetFlag(isOver ? TournamentTimelineView::FlagType::EntryOver
                                     : TournamentTimelineView::FlagType::None);
}

// Affects only whether the button reacts; whether it is visible is up to SetState.
void TournamentSignUpView::SetSignUpEnabled(bool enabled) { _signUpButton->SetInteractable(enabled); }

// Who may enter

static metagame::TournamentEntrant EntrantOf(const Services& services, const Tournament& tournament) {
  // Gathers what the eligibility checks need, so that the selector's locks, the suggestion and the
  // blocked texts all judge the same player. The tournament decides whether the player's highest
  // league or the current one counts. Call it afresh for each check, as the caches can change.
  const metagame::MetagamePlayerLeagueCache& league = *services->Caches->LeagueCache;
  return {tournament.SignUpWithPlayerMaxLeague ? league.MaxLeagueType() : league.GetCurrentLeague().Type,
          services->Caches->PlayerCache->HighestUnlockedTour(), *services->Configs->EventsConfig,
          *services->Configs->TourConfig};
}

// The remote setting maps the player's highest character level to a league type, which is passed
// on only if recommendations are enabled. The result can be null, so callers must check it.
const TournamentLeague* SuggestLeague(const Services& services, const Tournament& tournament) {
  const auto& recommendation = services->Configuration->RemoteConfiguration()
                                   .TournamentLeagueRecommendation.TournamentLeagueRecommendation;
  const std::string type =
      recommendation.GetLeagueTypeForLevel(services->Caches->PlayerInventoryCache->GetMaxCharacterLevel());
  return tournament.GetSuggestedLeague(EntrantOf(services, tournament), recommendation.Enabled ? type : "");
}

// The screen

TournamentSignUpViewController::TournamentSignUpViewController(const HubRef& hub)
    : ViewControllerImplementation(TournamentSignUpView::Create()),
      _hub(hub),
      _services(hub->Services),
      _tournament(_services->Caches->EventsCache->TournamentCache()->NextTournament()),
      _look(LoadTournamentAssets(_services, _tournament->CustomizationAsset)) {
  // The initializers above already use the tournament's customization asset, so this screen may be
  // opened only while there is a next tournament. They also build on each other: services, then
  // tournament, then look.
  TournamentSignUpView& view = TView();
  view.SignUpClicked.Add<&TournamentSignUpViewController::OnSignUp>(this);
  view.RulesClicked.Add<&TournamentSignUpViewController::ShowRules>(this);
  view.Updated.Add<&TournamentSignUpViewController::UpdateView>(this);
  view.LeagueSelector().Selected.Add<&TournamentSignUpViewController::SelectLeague>(this);
  view.Prizes().RewardSelected.Add<&TournamentSignUpViewController::ShowReward>(this);
  view.Header().Timeline().Setup(*_tournament);
  // The look may come late or be null, so the header is customized from the callback and keeps its
  // default appearance until then.
  view.Own(_look->ApplyToCallback([this](const auto& look) {
    if (look) TView().Header().SetCustomization(_services, *look);
  }));
  // The selector asks whether a league is locked, hence the negation. The entrant is built inside
  // the callback, so each question is answered from the caches as they are at that moment.
  view.LeagueSelector().SetLeagues(_tournament->Leagues, [this](const TournamentLeague& league) {
    return !_tournament->IsEnrollable(league, EntrantOf(_services, *_tournament));
  });
  if (const TournamentLeague* suggested = SuggestLeague(_services, *_tournament)) {
    view.LeagueSelector().Select(suggested->Type);
    // Fills the view for the suggested league. A repeated call for the league already shown
    // returns at once, so it does no harm if Select has also raised Selected.
    UpdateLeague(*suggested);
  }
  // Gives the view its first state and times when no league was suggested. Otherwise UpdateLeague
  // has just done so, and this call normally stops at the check for the same second.
  UpdateView();
}

void TournamentSignUpViewController::Present() {
  // The callback copies the services and the id instead of capturing the controller, so it can
  // still run if the screen is gone when the transition ends.
  TView().TransitionEnter([services = _services, id = _tournament->Id] {
    if (services) services->Caches->EventsCache->TournamentCache()->SeenTournament(id);
  });
}

// Counts down to the start only for a qualification round that has not begun; otherwise it shows
// the active time left. A qualification starting in 90 seconds gives the "opens in" text with 90
// seconds, and once active it gives the registration time left. Below one second the result is
// empty, which blanks the label.
LocalizedString TournamentSignUpViewController::TimeOf(const metagame::TournamentRound& round) const {
  const bool isActive = round.Active();
  const bool isQualification = round.RoundType == TournamentRoundType::Qualification;
  const int64_t seconds = isQualification && !isActive ? round.TimeToStart() : round.RemainingActiveTime();
  if (seconds < 1) return {};
  const char* const key = round.RoundType == TournamentRoundType::Intermediate ? "tournaments_round_time_left"
                          : !isQualification                                   ? "tournaments_time_left"
                          : isActive ? "tournaments_registration_time_left"
                                     : "tournaments_registration_opens_in";
  return Localizer::Localize(key, {MetagameUtil::PrettyStringFromSeconds(seconds)});
}

void TournamentSignUpViewController::UpdateView() {
  const metagame::TournamentRound& round = *_tournament->DisplayRound();
  // The view may raise Updated many times a second, but the texts change once a second at most. If
  // the clock reads 500, the first call stores 500 and goes on, and later calls return until it
  // reads 501.
  if (std::exchange(_shownSecond, round.Now()) == round.Now()) return;
  const TournamentState state = _tournament->State();
  TView().SetState(state);
  TView().SetTime(TimeOf(round));
  const std::optional<int64_t> next = _tournament->TimeToOpenRegistration();
  // While registration is closed, TimeOf already says when it opens.
  const bool isOpen = state == TournamentState::OpenForRegistration;
  TView().SetTimeToOpenRegistration(next && isOpen
                                        ? Localizer::Localize("tournaments_next_registration_opens_in",
                                                              {MetagameUtil::PrettyStringFromSeconds(*next)})
                                        : LocalizedString());
  TView().Header().Timeline().SetActiveRound(round.RoundType);
  // The button needs all three: no attempt under way, a league the player may enter, and open
  // registration.
  TView().SetSignUpEnabled(!_waitingForSignUp && _canEnter && isOpen);
}

// The type must belong to this tournament, since the lookup result is used unchecked. Locked
// leagues can be picked too: analytics is told whether the player could enter, and the view then
// shows why not.
void TournamentSignUpViewController::SelectLeague(const std::string& type) {
  const TournamentLeague& league = *_tournament->GetLeague(type);
  _services->Analytics->ClickedTournamentLeague(
      *_tournament, league, _tournament->IsEnrollable(league, EntrantOf(_services, *_tournament)));
  UpdateLeague(league);
}

void TournamentSignUpViewController::UpdateLeague(const TournamentLeague& league) {
  // Keeps the address and not a copy, so the league must be one owned by the tournament. The
  // comparison is by address as well, and a copy would count as a new choice.
  if (std::exchange(_selectedLeague, &league) == &league) return;
  _canEnter = _tournament->IsEnrollable(league, EntrantOf(_services, *_tournament));
  TView().SetEntry(league, _tournament->TournamentPaymentType == metagame::MatchPaymentMethod::HardCurrency,
                   _services->Configs->EventsConfig->GetCapLevel(league.Type));
  TView().BlockedLeague().SetText(GetBlockedLeagueText(league));
  TView().Prizes().Setup(_services, league, _look);
  // Without this reset UpdateView could return early within the same second, leaving the button as
  // the previous league had it.
  _shownSecond = 0;
  UpdateView();
}

std::vector<LocalizedString> TournamentSignUpViewController::GetBlockedLeagueText(
    const TournamentLeague& league) const {
  // Each flag is true when that condition is met. If both are, no line is added and the empty list
  // means nothing blocks the league.
  const auto [byLeague, byTour] =
      _tournament->CanEnrollToLeague(league.Type, EntrantOf(_services, *_tournament));
  const metagame::MetagameTourConfigs& tours = *_services->Configs->TourConfig;
  std::vector<LocalizedString> lines;
  // Falls back to the raw type when the tournament has no such league, since the allowed range may
  // name one it does not offer.
  const auto nameOf = [&](const std::string& type) {
    const TournamentLeague* const other = _tournament->GetLeague(type);
    return Localizer::Localize(other ? std::string_view(other->NameKey) : type);
  };
  if (!byLeague) {
    const auto& [least, most] = league.SignUpAllowedLeagueRange;
    const bool isHighest = _tournament->SignUpWithPlayerMaxLeague;
    if (least == most)
      lines.push_back(Localizer::Localize(
          isHighest ? "tournaments_max_league_open" : "tournaments_league_open", {nameOf(least)}));
    else
      lines.push_back(Localizer::Localize(
          isHighest ? "tournaments_max_league_open_from_to" : "tournaments_league_open_from_to",
          {nameOf(least), nameOf(most)}));
  }
  if (!byTour) {
    const metagame::LeagueInfo& info = _services->Configs->EventsConfig->GetLeagueInfo(league.Type);
    const metagame::TourConfig& reached = _services->Caches->PlayerCache->HighestUnlockedTour();
    const auto tell = [&](const char* key, const std::string& tourId) {
      lines.push_back(Localizer::Localize(key, {assets::GetTourLabel(tours.GetTourById(tourId))}));
    };
    // An empty tour id means no limit on that side. Both limits are inclusive: a player whose
    // highest tour equals the maximum or the minimum gets no message for it.
    if (!info.MaxTourId.empty() && reached > tours.GetTourById(info.MaxTourId))
      tell("tournaments_blocked_tour_exceeded", info.MaxTourId);
    if (!info.MinTourId.empty() && reached < tours.GetTourById(info.MinTourId))
      tell("tournaments_blocked_tour_not_reached", info.MinTourId);
  }
  for (LocalizedString& line : lines) line = ToUpper(line);
  return lines;
}

// Signing up

core::Task<> TournamentSignUpViewController::RequestSignUp(metagame::PlayerTournamentMetadata metadata) {
  // A second press while an attempt is running finds the flag already set and leaves, so two
  // payments cannot overlap.
  if (std::exchange(_waitingForSignUp, true)) co_return;
  // Makes the next UpdateView run in full and disable the button, even within the same second.
  _shownSecond = 0;
  const core::Task<> request = SignUp(std::move(metadata));
  // Every early return in SignUp leads back here, so after a cancelled popup or a refused payment
  // the flag is cleared and the button can be used again.
  co_await request.Ended();
  request.Forget();
  _waitingForSignUp = false;
  _shownSecond = 0;
}

// The answer replaces the sign-up screen, so this function must not depend on it.
static core::Task<> SendSignUp(Services services, std::shared_ptr<const Tournament> tournament,
                               TournamentLeague league, bool useGems,
                               metagame::PlayerTournamentMetadata metadata) {
  // The parameters are taken by value and live in the coroutine, so they outlast the controller
  // that passed them. The services can go away during the wait and are checked again before use.
  // Analytics reports what the answer says was paid, not the league's listed price.
  const core::Task<metagame::TournamentSignUp> request =
      services->Caches->EventsCache->SignUpToTournament(league, useGems, metadata);
  const metagame::TournamentSignUp answer = co_await request;
  if (!services) co_return;
  if (answer.HasSignedUp)
    services->Analytics->EnteredTournament(*tournament, league, int32_t(answer.SoftCurrencyPaid),
                                           answer.HardCurrencyPaid);
  else
    ShowToast(services, "tournaments_sign_failure");
}

// Runs the steps in order: download, confirmation, payment check, registration choices, request.
// Nothing is sent before the last step, so a player who backs out earlier has not entered.
core::Task<> TournamentSignUpViewController::SignUp(metagame::PlayerTournamentMetadata metadata) {
  const core::Ref<ViewController> hub(_hub->Hub);
  // A copy, so the league that is sent and reported stays the same during the waits below.
  const TournamentLeague league = *_selectedLeague;
  const auto look = _look->AssetOrDefault();
  _services->Analytics->ClickedEnterTournament(*_tournament, league);
  // Skipped when no look is loaded or it needs no extra bundles. The download comes first because
  // the popups further on are taken from the look.
  if (look && !look->RequiredAssetbundlesToDownload.empty()) {
    const auto bundles =
        core::Make<assets::Downloader>(look->RequiredAssetbundlesToDownload, _services->AssetBundleLibrary);
    RemoteDownloadTexts texts{.Title = look->DownloaderTitleKey, .Description = look->DownloaderDescription};
    texts.Headline = {look->DownloaderHeadlineKey, {}};
    const core::Task<bool> loading = DownloadBehindPopup(hub, bundles, texts);
    const bool areThere = co_await loading;
    if (!areThere) co_return;
  }
  const core::Task<bool> confirming = Confirm();
  const bool isSure = co_await confirming;
  if (!isSure)
    co_return _services->Analytics->CancelEnterTournament(*_tournament, league, "CancelledConfirmation");
  const core::Task<std::optional<bool>> paying = CheckPayment();
  const std::optional<bool> useGems = co_await paying;
  // No value means the player cannot or will not pay now, and CheckPayment has dealt with the
  // reporting itself.
  if (!useGems) co_return;
  const core::Task<TournamentRegistration> asking =
      AskForRegistration(hub, _services, look ? look->RegisterPopup : "");
  const TournamentRegistration choice = co_await asking;
  if (!choice) co_return;
  // Adds the player's registration choices to the metadata that came with the request.
  metadata.Concat(*choice);
  const core::Task<> sending = SendSignUp(_services, _tournament, league, *useGems, metadata);
  co_await sending;
}

// Builds the confirmation text from up to two parts: the price, if entry is not free, and a
// warning when under an hour remains. A paid league with 1800 seconds left gets both, split by a
// blank line; a free one gets only the warning. At exactly 3600 seconds there is no warning yet.
LocalizedString TournamentSignUpViewController::GetTournamentEntryMessage() const {
  constexpr int64_t alertBefore = 3600;
  std::string text;
  const bool isForGems = _tournament->TournamentPaymentType == metagame::MatchPaymentMethod::HardCurrency;
  if (!_selectedLeague->FreeEntry())
    text = Localizer::Localize(
               "tournaments_confirm_sign_message",
               {Localizer::Localize(_selectedLeague->NameKey),
                Localizer::Localize(isForGems ? "hard_currency_amount" : "soft_currency_amount",
                                    {MetagameUtil::FormatBigNumber(_selectedLeague->EntryCost, 1)})})
               .Text;
  if (const auto left = _tournament->TimeToCloseRegistration(); left && *left < alertBefore) {
    if (!text.empty()) text += "\n\n";
    text += Localizer::Localize("tournaments_sign_time_left_message",
                                {MetagameUtil::SimplePrettyStringFromSeconds(*left)})
                .Text;
  }
  return LocalizedString(text);
}

core::Task<bool> TournamentSignUpViewController::Confirm() {
  const LocalizedString message = GetTournamentEntryMessage();
  // Free entry with plenty of time left gives nothing to confirm, so the answer is yes at once and
  // no popup appears.
  if (message.Text.empty()) return core::Task<bool>::Completed(true);
  const auto look = _look->AssetOrDefault();
  return AskToConfirmSignUp(
      core::Ref<ViewController>(_hub->Hub), _services, look ? look->RegisterConfirmationPopup : "",
      {Localizer::Localize("tournaments_confirm_sign_title", {Localizer::Localize(_selectedLeague->NameKey)}),
       message});
}

// Returns false to pay in the tournament's own currency, true to pay with gems in place of missing
// coins, and no value to stop. A gem tournament therefore yields false, not true, when the player
// has enough gems.
core::Task<std::optional<bool>> TournamentSignUpViewController::CheckPayment() {
  const core::Ref<ViewController> hub(_hub->Hub);
  const auto caches = _services->Caches;
  const TournamentLeague league = *_selectedLeague;
  const metagame::MetagamePurchaseBroker broker(caches->PlayerCache, caches->PlayerShopCache,
                                                caches->PlayerTokensCache);
  int32_t missingGems = 0;
  if (_tournament->TournamentPaymentType == metagame::MatchPaymentMethod::HardCurrency) {
    // With a cost of 50 and 30 gems, 20 are missing and the gem offer follows. With 50 or more the
    // result is zero or negative and the entry can be paid.
    missingGems = league.EntryCost - caches->PlayerCache->HardCurrency();
    if (missingGems <= 0) co_return false;
  } else {
    if (broker.HasSoftCurrency(league.EntryCost)) co_return false;
    const auto lacking = broker.CalculateCurrencyValues(league.EntryCost);
    const core::Task<bool> asking = AskToReplaceCoins(hub, lacking, _hub->Wallet);
    const bool wantsThem = co_await asking;
    if (!wantsThem) {
      _services->Analytics->CancelEnterTournament(*_tournament, league, "NotEnoughCurrency");
      co_return std::nullopt;
    }
    missingGems = lacking.MissingGems;
    // The player agreed to cover the coins with gems and has enough of them. Otherwise the
    // shortfall goes on to the gem offer below.
    if (missingGems <= 0) co_return true;
  }
  // After buying gems, the player has to sign up again.
  const GemsPromotion promotion{
      .MissingGems = missingGems,
      .Location = kSignUpLocation,
      .Reason = kSignUpLocation,
      .Failed = [analytics = _services->Analytics, tournament = _tournament, league] {
        // Holds its own copies of the analytics, tournament and league, so it does not rely on
        // this controller when the purchase fails.
        analytics->CancelEnterTournament(*tournament, league, "FailedPurchaseGems");
      }};
  const core::Task<bool> offer = OfferGems(hub, _services, promotion, _hub->Wallet);
  co_await offer;
  co_return std::nullopt;
}

// Other screens

void TournamentSignUpViewController::ShowReward(const metagame::TournamentReward& reward) {
  // Uses the selected league unchecked: the prize list is filled by UpdateLeague, which stores the
  // league first, so a reward can be picked only once one is set.
  _services->Analytics->ClickedTournamentReward(*_tournament, reward.Rank, "Tournament Signup");
  ShowTournamentPrize(*_hub->Hub, _services, _hub->Wallet, {*_selectedLeague, reward, _look});
}

void TournamentSignUpViewController::ShowRules() {
  _services->Analytics->ClickedTournamentRules(*_tournament);
  // The look is read at the moment of the click, so a custom rules popup is used if it has loaded
  // by then.
  const auto look = _look->AssetOrDefault();
  _hub->Hub->PresentViewController(
      CreateTournamentRulesViewController(_services, look ? look->CustomRulesPopup : "", *_tournament));
}

}  // namespace ui

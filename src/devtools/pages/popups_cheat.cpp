/*
 * Builds a page that shows popups of the main hub on demand, together with tools for operators'
 * popups and fields for faked data. An option made with atHome looks up the hub when it is chosen
 * and hands it to a function that presents something. Popups from the hub's own list go through
 * Show, which first asks HasSubject whether there is anything to tell and reports on screen when
 * nothing appears. The rest build their screens directly, some from the values that other options
 * on the page have edited.
 */
#include "devtools/pages/cheat_pages.h"
#include "engine/core/folders.h"
#include "engine/core/guard.h"
#include "engine/core/json.h"
#include "engine/render/texture.h"
#include "foundation/time/clock.h"
#include "liveops/rudara_liveops_tools.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/metagame_club_cache.h"
#include "metagame/clubs/metagame_club_slam_cache.h"
#include "metagame/events/bullseye_cache.h"
#include "metagame/events/champion_badge.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/tournament_cache.h"
#include "metagame/inventory/featured_strings.h"
#include "metagame/model/shop/rolling_offer.h"
#include "metagame/progress/metagame_season_cache.h"
#include "platform/api/analytics.h"
#include "platform/orvane_platform.h"
#include "platform/pages/native_popup_renderer.h"
#include "ui/framework/present_until_closed.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/popup/cross_promo.h"
#include "ui/screens/common/gems_promotion.h"
#include "ui/screens/common/guide_popup.h"
#include "ui/screens/events/featured_string_popup.h"
#include "ui/screens/mainhub/home/navigation_buttons.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/mainhub/popups/club_contest_popups.h"
#include "ui/screens/mainhub/popups/main_hub_popup.h"
#include "ui/screens/mainhub/popups/offer_popups.h"
#include "ui/screens/offers/remove_ads_popup.h"
#include "ui/screens/tournament/reward_view.h"
#include "ui/screens/tournament/round_end.h"
#include "ui/screens/tournament/sign_up.h"

namespace devtools {

namespace {

using Trigger = ui::MainHubTrigger;

// Ties a trigger to the label and category that the page uses for it. An entry takes effect only
// if ui::MainHubPopups() has a popup with the same trigger, because the page walks that list and
// looks up names here.
struct NamedPopup {
  Trigger Popup;
  const char *Name, *Category;
};
// Popups with names of their own. The others are listed by their trigger's name.
constexpr NamedPopup kNamed[] = {
    {Trigger::TournamentEvent, "Show Tournament Event", "Tournament Popups"},
    {Trigger::TournamentTransition, "Show Tournament Transition", "Tournament Popups"},
    {Trigger::BullseyeIntro, "Show Bullseye Welcome", "Bullseye Popups"},
    {Trigger::PreviousSeasonRewards, "Previous Season Rewards", "Season Popups"},
    {Trigger::SeasonStart, "Season Start", "Season Popups"},
    {Trigger::SeasonEnd, "Season End", "Season Popups"},
    {Trigger::BankruptOnLastMatch, "Propass subscription On Bankrupt", "Season Popups"},
    {Trigger::DailyQuestCompleted, "Propass subscription On Quest Completed", "Season Popups"},
    {Trigger::ClubCompetitionAnnouncement, "Announcement Popup", "Club Competition Popups"},
    {Trigger::ClubSlamCycleChange, "Club Slam Cycle End", "Club Competition Popups"},
    {Trigger::TrophiesPerCharacterPopup, "Show migration popup", "Trophies per character"},
    {Trigger::StarChampionNewCyclePopup, "Show End Cycle popup", "Trophies per character"},
    {Trigger::TrophyRoad, "Present Trophy Road", "Trophy Road"},
    {Trigger::GrandTourUnlocked, "Show Grand Tour Unlocked popup", "Trophy Road"}};

// Most popups are about something that must exist: a tournament, an offer, an invitation. The others can be
// shown at any time.
bool HasSubject(const ui::HubContext& hub, const ui::MainHubPopup& popup) {
  // These checks replace the popup's own IsDue for the triggers named below, so a popup can be
  // shown before the hub would find it due. A new trigger without a case of its own falls to the
  // default.
  const metagame::MetagameCacheCollection& caches = *hub.Services->Caches;
  switch (popup.Trigger) {
    case Trigger::SeasonStart:
    case Trigger::SeasonEnd:
    case Trigger::PreviousSeasonRewards:
    case Trigger::BankruptOnLastMatch:
    case Trigger::DailyQuestCompleted: return caches.SeasonCache->CurrentSeason() != nullptr;
    case Trigger::BullseyeIntro: return bool(caches.EventsCache->BullseyeCache()->CurrentBullseye());
    case Trigger::TournamentEvent: {
      const auto tournament = caches.EventsCache->TournamentCache()->NextTournament();
      // A tournament alone isn't enough: a league must also be suggested for it.
      return tournament && ui::SuggestLeague(hub.Services, *tournament);
    }
    case Trigger::ClubSlamCycleChange: return caches.ClubSlamCache->PreviousCycle().has_value();
    case Trigger::ChampionBadge: return caches.ChampionBadgeCache->HasBadge();
    case Trigger::ClubCompetitionAnnouncement:
      return caches.ClubCache->ClubCompetitionAnnouncementPopup().Type !=
             metagame::ClubCompetitionType::NoCompetition;
    case Trigger::AfterSkipTutorialChangePlayerNamePopup:
    case Trigger::Rating:
    case Trigger::ClubsUnlocked:
    case Trigger::FreeGameDay:
    case Trigger::GameUpdateAvailable:
    case Trigger::GrandTourUnlocked:
    case Trigger::TrophyRoad:
    case Trigger::MaxedCardTradeAvailable:
    case Trigger::StringTradeAvailable:
    case Trigger::TrophiesPerCharacterPopup:
    case Trigger::StarChampionNewCyclePopup:
    case Trigger::PiggyBank:
    case Trigger::CoinsPiggyBank:
    case Trigger::TowerOfFortuneUnlockedPopup:
    case Trigger::BlackFridayPopup: return true;
    // A popup that has no IsDue counts as having no subject, so Show reports it instead of
    // presenting it. Give such a trigger a case above if it should be shown.
    default: return popup.IsDue && popup.IsDue(hub);
  }
}

void Tell(const ui::HubContext& hub, const std::string& message) {
  hub.Services->Wireframe->ShowMessage(message);
}

void TellOfNothing(const ui::HubContext& hub, ui::MainHubTrigger popup) {
  Tell(hub, "There is nothing that " + std::string(core::Name(popup)) + " could tell");
}

// Runs the popup and finds out whether anything was presented by listening to the hub until the
// popup's completion is called. A popup without a Show function or a subject is answered with a
// message straight away.
void Show(const ui::HubContext& hub, const ui::MainHubPopup& popup) {
  if (!popup.Show || !HasSubject(hub, popup)) return TellOfNothing(hub, popup.Trigger);
  // The flag is shared because the listener sets it and the completion reads it, possibly after
  // this function has returned.
  const auto hasShown = std::make_shared<bool>(false);
  // The completion captures this pointer too, although it never reads it: without that, the
  // connection object would be destroyed when this function returns, before a late popup could be
  // noticed. The listener accepts whatever view controller the hub presents in the meantime, not
  // just this popup's.
  const auto watching = std::make_shared<core::Connection>(
      hub.Hub->ViewControllerPresented.Add([hasShown](ui::ViewController&) { *hasShown = true; }));
  // The hub is held as a HubRef and tested again, because it may have gone by the time the popup
  // completes. In that case there is nowhere to show the message.
  popup.Show(hub, core::Completion([hasShown, watching, hub = ui::HubRef(&hub), name = popup.Trigger] {
               // Some popups find out late that they have nothing to show.
               if (hub && hub->Hub && !*hasShown) TellOfNothing(*hub, name);
             }));
}

// Shows all prizes of the season's free track as reached, and then restores the real progress.
void ShowSeasonEndWithPrizes(const ui::HubContext& hub) {
  const auto season = hub.Services->Caches->SeasonCache->CurrentSeason();
  // Without milestones the index computed below would be -1, so this returns before the progress
  // is touched.
  if (!season || season->RewardsTrack.FreeTrack.Milestones.empty()) return;
  // This is a reference into the cached season, not a copy, so other readers of the cache see the
  // changed progress until it is restored.
  int32_t& unlocked = season->RewardsTrack.FreeTrack.LastUnlockedMilestoneIndex;
  // The index counts from zero: with 30 milestones it becomes 29, the last one, and the real value
  // is kept in "before".
  const int32_t before =
      std::exchange(unlocked, int32_t(season->RewardsTrack.FreeTrack.Milestones.size()) - 1);
  core::Guarded("the season's end with its prizes", [&] {
    // The result of the search is used without a check, so the hub's list must keep an entry for
    // SeasonEnd.
    Show(hub, *std::ranges::find(ui::MainHubPopups(), Trigger::SeasonEnd, &ui::MainHubPopup::Trigger));
  });
  // The progress is restored as soon as Show returns, not when the popup closes. The popup
  // therefore has to read the index while it is being shown; anything it read later would be the
  // real progress.
  unlocked = before;
}

// Presents the tournament's transition screen as a ground, puts the given screen on top, and
// removes the ground once that screen has closed. The parameters are taken by value because the
// coroutine can outlive its caller, which forgets the task.
template <class Screen>
core::Task<> ShowOverTournament(ui::HubRef hub, std::shared_ptr<metagame::PlayerTournament> tournament,
                                std::shared_ptr<Screen> screen) {
  const auto ground =
      core::Make<ui::TournamentTransitionViewController>(hub->Services, tournament->Tournament);
  const core::Task<bool> presenting = ui::PresentGround(hub, ground);
  // If the ground couldn't be presented, the screen above it is never presented either.
  if (!co_await presenting) co_return;
  const core::Task<> closed =
      ui::PresentUntilClosed(core::Ref<ui::ViewController>(ground.get()), std::move(screen));
  // The ground must stay until the upper screen's task has ended; dismissing it earlier would take
  // away what that screen stands on.
  co_await closed.Ended();
  ground->SelfDismiss();
}

// Shows the screen as if the round of the player's tournament were over. Nothing is claimed.
void ShowTournamentScreen(const ui::HubContext& hub, bool isReward) {
  using metagame::RoundEndState;
  const ui::Services& services = hub.Services;
  const auto tournament = services->Caches->EventsCache->TournamentCache()->SignedTournament();
  // All three conditions are needed: the code below takes the last bracket and, for rewards,
  // dereferences the league.
  if (!tournament || tournament->Brackets.empty() || !tournament->League())
    return Tell(hub, "You play in no tournament");
  const auto bracket = tournament->Brackets.back();
  // The states Final and Qualified are fixed for the two screens, whatever the player's real
  // result in the bracket is.
  if (isReward)
    ShowOverTournament(&hub, tournament,
                       core::Make<ui::TournamentRewardViewController>(
                           services, *tournament->League(), bracket, RoundEndState::Final,
                           ui::LoadTournamentAssets(services, tournament->Tournament.CustomizationAsset)))
        .Forget();
  else
    ShowOverTournament(&hub, tournament,
                       core::Make<ui::TournamentRoundEndViewController>(services, tournament, bracket,
                                                                        RoundEndState::Qualified))
        .Forget();
}

void ShowRemoveAds(const ui::HubContext& hub) {
  const auto popup = ui::CreateRemoveAdsPopupViewController(hub.Services);
  // The view owns the connection, so it is kept beyond this function. The hub is tested inside
  // because the button can be pressed much later than the popup was made.
  popup->TView().Own(popup->GoesToStore.Add([hub = hub.Hub] {
    if (hub) hub->Show(ui::MainHubTab::Shop);
  }));
  hub.Hub->PresentViewController(popup);
}

// Shows the advertisement for another game. Its button stays on the home screen afterwards.
void ShowOtherGame(const ui::HubContext& hub) {
  // This lambda is both called at once and given to the home screen's button, so it must stay
  // usable after this function returns. It captures a HubRef instead of the context's reference,
  // and makes a new card on each call.
  const auto show = [hub = ui::HubRef(&hub)] {
    const auto pictureOf = [](const char* file) {
      return render::Texture::Load(core::Folders::Content() / file);
    };
    const auto card = core::Make<ui::CrossPromoViewController>();
    card->SetVisuals(pictureOf("pictures/loading_screen.jpg"), pictureOf("popups/harborline/green.png"));
    hub->Hub->PresentViewController(card);
  };
  hub.Home->Part<ui::NavigationButtons>().SetupCrossPromoButton(show);
  show();
}

}  // namespace

PopupsCheat::PopupsCheat(DeveloperSession& session) : _session(session) {
  // Wraps a function that needs the hub into an option. The hub is looked up at each press, not
  // when the page is built, since the player may have left home or returned in between. Without a
  // hub a message says so, and without services nothing happens.
  const auto atHome = [&session](std::string name, Category category,
                                 std::function<void(const ui::HubContext&)> show) {
    return Action(std::move(name), std::move(category), [&session, show = std::move(show)] {
      const ui::HubRef hub = session.Hub();
      if (hub)
        show(*hub);
      else if (session.Services)
        session.Services->Wireframe->ShowMessage("Popups show at home");
    });
  };
  // Popups without a name of their own are gathered in "others" and appended at the very end,
  // after the tools added below.
  std::vector<Option> options, others;
  // The options capture each popup by reference, so the list's elements must outlive the page. A
  // list returned by value would leave those references dangling.
  for (const ui::MainHubPopup& popup : ui::MainHubPopups()) {
    // SeasonStart, for example, is found and becomes "Season Start" under "Season Popups" with the
    // number 1. Rating isn't in the table, so it takes its trigger's name and goes under "On the
    // way home" with the number 3.
    const auto* const named = std::ranges::find(kNamed, popup.Trigger, &NamedPopup::Popup);
    const bool isNamed = named != std::end(kNamed);
    (isNamed ? options : others)
        .push_back(atHome(isNamed ? named->Name : std::string(core::Name(popup.Trigger)),
                          {isNamed ? named->Category : "On the way home", isNamed ? 1 : 3},
                          [&popup](const ui::HubContext& hub) { Show(hub, popup); }));
  }
  for (const auto& [name, isReward] :
       {std::pair("Show Tournament Rewards", true), std::pair("Show Tournament Round End", false)})
    options.push_back(atHome(name, {"Tournament Popups", 1},
                             [isReward](const ui::HubContext& hub) { ShowTournamentScreen(hub, isReward); }));
  const Category season{"Season Popups", 1}, liveops{"Liveops", 2}, strings{"Featured Strings", 2},
      rankUp{"League rank up", 2}, rolling{"Rolling offer", 2};
  options.push_back(atHome("Season End (Prizes Summary)", season, ShowSeasonEndWithPrizes));
  options.push_back(atHome("New Club Slam Cycle", {"Club Competition Popups", 1},
                           [](const ui::HubContext& hub) { ui::AnnounceNewSlam(hub).Forget(); }));
  options.push_back(Line("Popup Analytic trigger", liveops, &_popupTrigger));
  options.push_back(Action("Trigger Popup Tool", liveops, [this] {
    const auto platform = platform::OrvanePlatform::Registered();
    if (platform && platform->Analytics) platform->Analytics->SendEvent(_popupTrigger);
  }));
  options.push_back(Line("Tag of popups", liveops, &_popupTag));
  options.push_back(
      atHome("Show popups with this tag", liveops, [this](const auto& hub) { ShowPopupsWithTag(hub); }));
  // The count is worked out whenever the line is read, so it follows changes to the tag. It is 0
  // when there is no popup tool.
  options.push_back(Line("Still to come", liveops, [this] {
    const auto* const popups = OperatorsPopups();
    return std::to_string(popups ? popups->GetPendingPopupsByTag(_popupTag) : 0);
  }));
  options.push_back(Switch("Describe popups' objects", liveops, &platform::NativePopupRenderer::DebugMode));
  options.push_back(Number(
      "Featured String to Show", strings, {0, INT32_MAX, 1}, [this] { return _featuredStringToShow; },
      [this](double index) {
        // Keeps the index within the current list: with 3 strings, an entry of 7 becomes 2. For an
        // empty list the inner max gives an upper bound of 0 instead of -1, because std::clamp
        // needs a lower bound that isn't above the upper one.
        const size_t count = _session.Read(
            [](const auto& caches) { return caches.FeaturedStringsCache->FeaturedStrings.size(); });
        _featuredStringToShow = std::clamp(int32_t(index), 0, std::max(0, int32_t(count) - 1));
      }));
  options.push_back(
      atHome("Show Featured String Popup", strings, [this](const auto&) { ShowFeaturedString(); }));
  options.push_back(Switch("Show fake league rank up after match", rankUp, &_showsFakeLeagueRankUp));
  options.push_back(
      Number("Fake league rank up initial rank", rankUp, {1, INT32_MAX, 1}, &_fakeLeagueRankUpInitialRank));
  options.push_back(
      Number("Fake league rank up match points", rankUp, {0, INT32_MAX, 100}, &_fakeLeagueRankUpMatchPoints));
  options.push_back(Line("Fake rolling offer response", rolling, &_fakeRollingOfferResponse));
  options.push_back(atHome("Show rolling offer popup", rolling, [this](const auto&) { ShowRollingOffer(); }));
  options.push_back(atHome("Show gems promotion popup", {"Gems", 2}, [](const ui::HubContext& hub) {
    ui::OfferGems(core::Ref<ui::ViewController>(hub.Hub), hub.Services, {.MissingGems = 10}, hub.Wallet)
        .Forget();
  }));
  options.push_back(atHome("Show remove ads popup", {"Remove Ads Popup", 2}, ShowRemoveAds));
  options.push_back(atHome("Show another game's card", {"Cross promotion", 2}, ShowOtherGame));
  options.push_back(
      atHome("Switch Account Steps (Android)", {"Settings Popups", 2}, [](const ui::HubContext& hub) {
        hub.Hub->PresentViewController(
            ui::CreateSwitchAccountStepsPopupViewController(hub.Services->Analytics));
      }));
  for (Option& option : others) options.push_back(std::move(option));
  _page = Add({"Popups", std::move(options)});
}

// Returns null when the session has no services, when its live operations tools are of another
// type, or when they have no popup tool. Callers must test the result, and look it up afresh for
// each use because the services can change.
platform::PopupTool* PopupsCheat::OperatorsPopups() const {
  if (!_session.Services) return nullptr;
  const auto tools = std::dynamic_pointer_cast<liveops::RudaraLiveopsTools>(_session.Services->LiveopsTools);
  return tools ? tools->PopupTool() : nullptr;
}

// Downloads first and shows the popups once the download has ended. The tag is copied into the
// continuation, so editing the field during the download can't make it show another tag than the
// one requested.
void PopupsCheat::ShowPopupsWithTag(const ui::HubContext& context) const {
  platform::PopupTool* const popups = OperatorsPopups();
  if (!popups) return Tell(context, "Operators can't send popups here");
  popups->DownloadPopupsWithTag(_popupTag).Then(
      popups, [popups, tag = _popupTag, hub = ui::HubRef(&context)](const core::Task<int32_t>& download) {
        // Cancellation and failure are ruled out before Get is called, since there is a count to
        // read only after success. Leaving the hub or cancelling ends this silently.
        if (!hub || download.IsCancelled()) return;
        if (download.HasFailed()) return Tell(*hub, "No popups with the tag " + tag + " were downloaded");
        if (download.Get() == 0) return Tell(*hub, "All popups with the tag " + tag + " have been shown");
        popups->ShowPopupsWithTag(tag);
      });
}

// Relies on being called through atHome, which has just found a hub; the pointer is therefore used
// without a test. ShowRollingOffer does the same.
void PopupsCheat::ShowFeaturedString() const {
  const ui::HubRef hub = _session.Hub();
  auto strings = hub->Services->Caches->FeaturedStringsCache->FeaturedStrings;
  if (strings.empty()) return Tell(*hub, "No string is put forward");
  // The chosen number is a position in this order, not in the cache's. With priorities 1, 5 and 5,
  // index 0 is the first of the two fives, because a stable sort keeps equal priorities in their
  // given order.
  std::ranges::stable_sort(strings, std::ranges::greater(), &metagame::FeaturedString::Priority);
  // The index was limited when it was entered, but the list may have become shorter since, so it
  // is limited again. The list isn't empty here, so the subtraction can't wrap around.
  const size_t index = std::min(size_t(_featuredStringToShow), strings.size() - 1);
  hub->Hub->PresentViewController(ui::CreateFeaturedStringPopupViewController(hub->Services, strings[index]));
}

void PopupsCheat::ShowRollingOffer() const {
  const ui::HubRef hub = _session.Hub();
  // The response is typed by hand, so errors in it are expected: a core::Error from parsing or
  // from building the offer becomes a message.
  try {
    const auto offer = std::make_shared<metagame::RollingOffer>(json::Parse(_fakeRollingOfferResponse),
                                                                *hub->Services->Clock);
    ui::ShowRollingOfferPopup(*hub, offer, "Cheats", core::Completion([] {}));
  } catch (const core::Error& error) {
    Tell(*hub, std::string("That is no rolling offer: ") + error.what());
  }
}

}  // namespace devtools

/*
 * Turns the state of the caches and the remote configuration into reminders with a text, a time
 * and perhaps a picture, and wires them to the scheduler. For each request a fresh catalog is
 * built, filled in one pass and emptied into the result, so it reflects the caches at that moment.
 * Times that the game's clock gives are converted to the device's clock on the way. The one thing
 * that outlasts a catalog is the flag for almost completed quests, which is set when that reminder
 * is added and cleared when it is cancelled unfired.
 */
#include "liveops/rudara_notifications.h"

#include "assets/factories/bag_assets_repository.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/environment.h"
#include "engine/core/guard.h"
#include "engine/core/shared_random.h"
#include "engine/core/text.h"
#include "foundation/device/current_device.h"
#include "foundation/time/clock.h"
#include "foundation/values/string_formatter.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/tournament_cache.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player_tutorial_cache.h"
#include "metagame/progress/metagame_quests_cache.h"
#include "metagame/progress/metagame_season_cache.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "metagame/social/metagame_player_league_cache.h"
#include "platform/orvane_platform.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localization/name_in_sentence.h"
#include "ui/screens/offers/offer_words.h"

namespace liveops {

namespace {

using metagame::MetagameQuestsCache;
using metagame::PlayerTournamentState;
using metagame::TournamentRoundExtensions;
using Notifications = RudaraNotificationScheduler::Notifications;

constexpr int64_t kMinute = 60, kHour = 60 * kMinute, kDay = 24 * kHour;
// AddQuests tags the reminder with this and AllowAgain looks for it, so both have to use the same
// constant.
constexpr const char* kQuestAlmostCompleted = "QUESTS_RESET_ALMOST_COMPLETED";

std::string Words(std::string_view key, ui::Localizer::TokenList tokens = {}) {
  return ui::Localizer::Localize(key, tokens).Text;
}

// The list must not be empty. The result stays valid after the call because it points to a string
// literal, not into the list.
const char* AnyOf(std::initializer_list<const char*> emojis) {
  return emojis.begin()[core::SharedRandom::Range(0, int32_t(emojis.size()))];
}
const char* CoinEmoji() { return AnyOf({"💸", "💰", "🏦", "💵"}); }

// Builds all reminders that the player could get now. Those that fail are left out.
class Catalog {
 public:
  explicit Catalog(const ui::Services& services)
      : _services(services),
        _caches(*services->Caches),
        _remote(services->Configuration->RemoteConfiguration()),
        _player(ui::NameInSentence(_caches.PlayerCache->Name())) {}

  // `all` adds the reminders that aren't about bags.
  Notifications Build(bool all) {
    // Until onboarding is finished, the tutorial reminders are the only ones, also as texts for
    // retention. If they are switched off, the result is empty and no retention reminders are
    // scheduled either.
    if (!_caches.TutorialCache->HasFinishedOnboarding()) {
      AddTutorial();
      // The list is moved out, so a catalog is good for one Build.
      return std::move(_notifications);
    }
    AddBags();
    if (!all) return std::move(_notifications);
    AddShop();
    AddLeague();
    AddTournaments();
    AddQuests();
    AddSeasons();
    return std::move(_notifications);
  }

 private:
  template <class F>
  static void If(bool isEnabled, F&& add) {
    // What add has added before it fails stays in the list. The condition itself is evaluated by
    // the caller, before the guard begins.
    if (isEnabled) core::Guarded("A notification", add);
  }
  void Add(std::string tag, int64_t time, std::string title, std::string message, std::string picture = {}) {
    constexpr int32_t lastWithoutEmojis = 22;
    // Removing an emoji can leave a space at either end of the text, hence the trimming.
    if (foundation::CurrentDevice().apiLevel <= lastWithoutEmojis)
      for (std::string* const text : {&title, &message})
        *text = core::Trim(foundation::StringFormatter::WithoutEmojis(*text));
    _notifications.push_back({std::move(tag), std::move(title), std::move(message),
                              core::DateTime::FromUnixSeconds(time),
                              _remote.Notification.ImageEnabled ? std::move(picture) : ""});
  }
  // The device shows reminders by its own clock, which may differ from the game's. So the game's clock only
  // tells how many seconds are left.
  int64_t In(int64_t seconds) const { return core::DateTime::Now().UnixSeconds() + seconds; }
  // If the game's clock says 1000 and the device's 1300, a time of 1600 is 600 seconds away and
  // becomes 1900. A time that has passed gives a past date, which the scheduler drops from the
  // local notifications.
  int64_t When(int64_t time) const { return In(time - _services->Clock->Now()); }
  std::string PlayNow() const { return Words("notification_play_now", {_player}); }

  void AddTutorial();
  void AddBags();
  void AddShop();
  void AddLeague();
  void AddTournaments();
  void AddQuests();
  void AddSeasons();

  const ui::Services _services;
  const metagame::MetagameCacheCollection& _caches;
  const configuration::RemoteConfiguration& _remote;
  const std::string _player;
  Notifications _notifications;
};

// Operators enter a picture's name in the object storage or a whole address.
std::string PictureAddress(const std::string& picture) {
  // An empty name has to stay empty, because that stands for no picture. With the prefix it would
  // become an address.
  if (picture.empty() || picture.find("://") != std::string::npos) return picture;
  return core::Environment::At("objectStorage").Url() + "/notifications/" + picture;
}

void Catalog::AddTutorial() {
  If(_remote.Notification.OnboardingEnabled, [this] {
    std::vector<std::string> titles = {
        Words("notification_tutorial_1", {"🏋"}), Words("notification_tutorial_2", {"👊"}),
        Words("notification_tutorial_3", {"🏆", "🎾"}), Words("notification_tutorial_4", {"💪"})};
    // In minutes, so the last one comes after 60 hours.
    for (const int64_t minutes : {5, 60, 120, 3600}) {
      const auto title = titles.begin() + core::SharedRandom::Range(0, int32_t(titles.size()));
      Add("TUTORIAL_UNFINISHED_" + std::to_string(minutes), In(minutes * kMinute), *title, PlayNow(),
          PictureAddress(_remote.NotificationImagesConfiguration.tutorialImageURL));
      // Each title is used once, so there must be at least as many titles as times. The text was
      // copied by Add before it is erased here.
      titles.erase(title);
    }
  });
}

void Catalog::AddBags() {
  const configuration::NotificationConfiguration& enabled = _remote.Notification;
  const metagame::MetagameBagCache& bags = *_caches.BagCache;
  // Returns null if the last bag opens right after the first one, whose reminder is enough for both.
  const auto worthTelling = [now = _services->Clock->Now()](const auto* first, const auto* last) {
    constexpr int64_t rightAfter = 10 * kMinute;
    const bool isTold = first && first->UnlockAt > now && last->UnlockAt - first->UnlockAt < rightAfter;
    return isTold ? nullptr : last;
  };
  If(enabled.VictoryBagEnabled, [&] {
    const std::string title = Words("notification_victory_bag", {AnyOf({"🔥", "💰"})});
    const auto* const first = bags.ClosestToOpenVictoryBag();
    if (first) Add("VICTORY_BAG_1", When(first->UnlockAt), title, PlayNow());
    if (const auto* const last = worthTelling(first, bags.FarthestToOpenVictoryBag()))
      Add("VICTORY_BAG_2", When(last->UnlockAt), title, PlayNow());
  });
  If(enabled.FreeBagReadyEnabled, [&] {
    const auto* const first = bags.ClosestToOpenFreeBag();
    for (const auto& [tag, bag] : {std::pair("SPONSOR_BAG_1", first),
                                   {"SPONSOR_BAG_2", worthTelling(first, bags.FarthestToOpenFreeBag())}}) {
      // Null means that there is no free bag to wait for, or that the second one is covered by the
      // first.
      if (!bag) continue;
      // Drawn once per reminder so that the same emoji stands in both places of the text.
      const char* const emoji = CoinEmoji();
      Add(tag, When(bag->UnlockAt), PlayNow(), Words("notification_sponsor_bag", {emoji, emoji}),
          PictureAddress(_remote.NotificationImagesConfiguration.freeBagImageURL));
    }
  });
  const bool hasFreeBag = bags.AvailableFreeChests() > 0;
  // A free bag that can be opened takes the place of this reminder. An open match bag doesn't, so
  // this one and the next can both be added.
  If(enabled.ForgotToStartUnlockingEnabled && bags.AvailableMatchBags() && !hasFreeBag, [&] {
    Add("FORGOT_TO_UNLOCK_BAG", In(3 * kMinute), Words("notification_forgotten_bag"),
        Words("notification_forgotten_bag_message", {_player}));
  });
  If(enabled.ForgotToCollectEnabled && (hasFreeBag || bags.OpenMatchBags()), [&] {
    Add("FORGOT_TO_OPEN_BAG", In(3 * kMinute), Words("notification_forgotten_open_bag"),
        Words("notification_forgotten_open_bag_message", {_player}));
  });
  // The index below is only looked up while a bag is opening, and at() throws rather than read
  // past the list if it is out of range.
  If(enabled.BagUnlockedEnabled && bags.HasAnyBagOpening(), [&] {
    const auto& bag =
        bags.MatchBags().at(bags.GetCurrentMatchBagIndexByState(metagame::MetagameBagState::BAG_OPENING));
    const auto look = _services->BagAssets->GetBagAssetsByType(bag.Type);
    // Without its assets the bag has no name for the title, so the reminder is left out.
    if (!look) return;
    const char* const emoji = CoinEmoji();
    Add("BAG_UNLOCKED", When(bag.UnlockAt),
        Words("notification_bag_unlocked", {emoji, ui::Localizer::Localize(look->NameKey), emoji}),
        Words("notification_bag_unlocked_message", {_player}));
  });
}

void Catalog::AddShop() {
  const configuration::NotificationConfiguration& enabled = _remote.Notification;
  const metagame::MetagamePlayerShopCache& shop = *_caches.PlayerShopCache;
  // Both shop reminders share one tag and differ in time and message.
  const auto update = [this](int64_t time, const char* message) {
    Add("SHOP_UPDATE", time, Words("notification_shop_update_title"), Words(message));
  };
  If(enabled.ForgotToCheckShopEnabled && !shop.HasSeenShop(),
     [&] { update(In(5 * kMinute), "notification_shop_update_message1"); });
  If(enabled.ShopUpdatedEnabled,
     [&] { update(When(shop.Stock().ExpirationTime), "notification_shop_update_message2"); });
  // Each of the three kinds of offers gives at most one reminder, for the first offer in its list
  // that can be bought. One kind that fails doesn't affect the others.
  for (const auto offers :
       {&metagame::MetagamePlayerShopCache::RemoteOffers, &metagame::MetagamePlayerShopCache::SpecialOffers,
        &metagame::MetagamePlayerShopCache::ArenaOffers})
    If(enabled.OfferExpiringEnabled, [&] {
      // Held in a local because the iterator found below points into it.
      const auto all = (shop.*offers)();
      const auto offer =
          std::ranges::find_if(all, [&](const auto& offer) { return offer->CanPurchase(*_services->Clock); });
      if (offer == all.end()) return;
      // An offer without a name key gets the title that the offer screens build for it.
      const metagame::OfferText& name = (*offer)->Metadata.Name;
      // An hour before the end. For an offer with only 20 minutes left this is 40 minutes ago, so
      // it isn't scheduled as a local notification.
      Add("OFFER_EXPIRATION", When((*offer)->ExpirationTime - kHour),
          Words("notification_offer_expiration_title",
                {name.Key.empty() ? ui::OfferTitle(_services, **offer, false) : ui::Localized(name)}),
          Words("notification_offer_expiration_message"));
    });
}

void Catalog::AddLeague() {
  If(_remote.Notification.LeagueEndedEnabled, [this] {
    // The cache gives a remaining time rather than a date, so In is enough and the game's clock
    // isn't needed.
    Add("LEAGUE_ENDED", In(_caches.LeagueCache->LeagueSecondsLeft()),
        Words("notification_league_ended", {"👑", "🥇", "🏆", "🎾"}), PlayNow(),
        PictureAddress(_remote.NotificationImagesConfiguration.leagueEndedImageURL));
  });
}

void Catalog::AddTournaments() {
  const auto& tournaments = _caches.EventsCache->TournamentCache();
  if (!tournaments->UnlockedTournaments()) return;
  const configuration::NotificationConfiguration& enabled = _remote.Notification;
  const auto& next = tournaments->NextTournament();
  const auto& own = tournaments->SignedTournament();
  const auto title = [](const char* key, const core::Token& about) {
    return Words(key, {about, "👑", "🥇", "🏆", "🎾"});
  };
  // Only for players who haven't signed up for a tournament yet, a day before its first round
  // ends.
  If(enabled.TournamentEnrollEndingEnabled && next && !own, [&] {
    const auto* const round = next->FirstRound();
    if (!round) return;
    const ui::LocalizedString name = ui::Localizer::Localize(next->NameKey);
    Add("TOURNAMENT_ENROLL_ENDING", When(round->EndTime() - kDay),
        title("notification_tournament_enroll_ending_title", name),
        Words("notification_tournament_enroll_ending_message", {name}));
  });
  // What follows reads the last bracket, which has to exist.
  if (!own || own->Brackets.empty()) return;
  const PlayerTournamentState state = own->State();
  const metagame::TournamentRound& round = own->LastBracket().Round;
  const bool isFinal = state == PlayerTournamentState::Final;
  // In other states there is no round for the player to finish.
  const bool isPlaying =
      isFinal || state == PlayerTournamentState::Qualify || state == PlayerTournamentState::Intermediate;
  If(enabled.TournamentRoundEndingEnabled && isPlaying && !own->LastBracket().PlayedAllMatches(), [&] {
    const ui::LocalizedString name = ui::Localizer::Localize(
        TournamentRoundExtensions::GetName(round.RoundType, own->Tournament.IsFootballTournament()));
    // For a round of 24 hours or less, a warning one day ahead would come at its start or earlier,
    // so it comes one hour before the end. A round of 48 hours is announced 24 hours before its
    // end.
    const bool isShort = round.EndTime() - round.StartTime() <= kDay;  // as finals are
    Add("TOURNAMENT_ROUND_ENDING", When(round.EndTime() - (isShort ? kHour : kDay)),
        title(isShort ? "notification_offer_expiration_title" : "notification_tournament_round_ending_title",
              name),
        Words("notification_tournament_round_ending_message", {name}));
  });
  // Doesn't depend on whether the matches were played, so a final can have both this reminder and
  // the one above. It uses the round's limit time instead of its end time.
  If(enabled.TournamentEndedEnabled && isFinal, [&] {
    Add("TOURNAMENT_ROUND_RESULTS", When(round.LimitTime()),
        title("notification_tournament_final_title", _player),
        Words("notification_tournament_final_message"));
  });
}

void Catalog::AddQuests() {
  const configuration::NotificationConfiguration& enabled = _remote.Notification;
  const configuration::NotificationImagesConfiguration& pictures = _remote.NotificationImagesConfiguration;
  const MetagameQuestsCache& quests = *_caches.QuestsCache;
  // A duration in seconds, which is why the reminders below go through In and not When.
  const int64_t left = quests.TimeToExpire();
  const auto add = [&](const char* tag, int64_t seconds, const char* message,
                       const std::string& picture = {}) {
    Add(tag, In(seconds), Words("game_name"), Words(message), PictureAddress(picture));
  };
  If(enabled.QuestResetEnabled, [&] {
    add("QUESTS_RESET_NOTIFICATION", left, "notification_quests_reset_notification",
        pictures.newQuestsImageURL);
  });
  // Needs more than an hour, or the time would not be ahead. With 5400 seconds left it comes in
  // 1800.
  If(enabled.QuestEndingEnabled && left > kHour && !quests.GetIncompleteQuests().empty(), [&] {
    add("QUESTS_UNCOMPLETED_ALMOST_RESETTING", left - kHour,
        "notification_quests_uncompleted_quest_almost_resetting");
  });
  // The flag is static in the cache and so outlasts this catalog. Without it, each pause would
  // schedule the reminder again.
  If(enabled.QuestAlmostCompletedEnabled && quests.HasAnyAlmostCompletedQuest() &&
         !MetagameQuestsCache::HasScheduledAlmostCompletedQuestNotification(),
     [&] {
       add(kQuestAlmostCompleted, kMinute, "notification_quests_almost_completing_quest",
           pictures.questsUncompletedImageURL);
       // Comes after the reminder is added, so a failure on the way leaves the flag unset and the
       // next pass can try again.
       MetagameQuestsCache::SetScheduledAlmostCompletedQuestNotification(true);
     });
}

void Catalog::AddSeasons() {
  const auto& season = _caches.SeasonCache->CurrentSeason();
  if (!season) return;
  const configuration::NotificationConfiguration& enabled = _remote.Notification;
  const configuration::NotificationImagesConfiguration& pictures = _remote.NotificationImagesConfiguration;
  // Negative once the season has ended, and then neither reminder below is added.
  const int64_t left = season->Season.EndTime() - _services->Clock->Now();
  If(enabled.SeasonStartedEnabled && left > 0, [&] {
    constexpr int64_t pause = 30 * kMinute;  // until the next season begins
    // Tells of the season after the current one. With 2 days left it comes in 174600 seconds, 30
    // minutes after the end, and the ending reminder in 86400.
    Add("SEASON_STARTED", In(left + pause), Words("season_started_notification_title"),
        Words("season_started_notification", {"🦄"}), PictureAddress(pictures.newSeasonImageURL));
  });
  If(enabled.SeasonEndingEnabled && left > kDay, [&] {
    const ui::LocalizedString name = ui::Localizer::Localize(season->Season.NameKey);
    Add("SEASON_ENDED", In(left - kDay), Words("season_ended_notification_title", {name}),
        Words("season_ended_notification", {"🦄", name}), PictureAddress(pictures.seasonEndingImageURL));
  });
}

// Gives the addresses to preload, none if pictures are switched off, since Add then leaves them
// out as well. A picture newly used in the catalog has to be added to this list too, or it isn't
// loaded ahead.
std::vector<std::string> PicturesOf(const configuration::RemoteConfiguration& remote) {
  if (!remote.Notification.ImageEnabled) return {};
  const configuration::NotificationImagesConfiguration& pictures = remote.NotificationImagesConfiguration;
  std::vector<std::string> addresses;
  for (const auto* const picture :
       {&pictures.freeBagImageURL, &pictures.tutorialImageURL, &pictures.leagueEndedImageURL,
        &pictures.newQuestsImageURL, &pictures.questsUncompletedImageURL, &pictures.newSeasonImageURL,
        &pictures.seasonEndingImageURL})
    if (!picture->empty()) addresses.push_back(PictureAddress(*picture));
  return addresses;
}

// The reminder of almost completed quests is scheduled once per set of quests, and again if it was cancelled.
void AllowAgain(const Notifications& unfired) {
  // The scheduler passes only notifications whose time was still ahead. If the reminder's time has
  // come, it isn't among them and the flag stays set.
  if (std::ranges::find(unfired, kQuestAlmostCompleted, &RudaraLocalNotification::AnalyticsId) !=
      unfired.end())
    MetagameQuestsCache::SetScheduledAlmostCompletedQuestNotification(false);
}

}  // namespace

// Returns null where the platform has no notification center, so callers must check. The functions
// keep their own copy of services and read caches and configuration anew at each call. Retention
// takes only the bag reminders, or the tutorial ones during onboarding, and the scheduler gives
// them new ids and dates.
std::shared_ptr<RudaraNotificationScheduler> CreateNotifications(const ui::Services& services) {
  if (!services->OrvanePlatform || !services->OrvanePlatform->NotificationCenter) return nullptr;
  return core::Make<RudaraNotificationScheduler>(
      services->OrvanePlatform->NotificationCenter,
      RudaraNotificationScheduler::Sources{
          .LocalNotifications = [services] { return Catalog(services).Build(true); },
          .RetentionNotifications = [services] { return Catalog(services).Build(false); },
          .ImageUrls = [services] { return PicturesOf(services->Configuration->RemoteConfiguration()); },
          .UnfiredCancelled = AllowAgain});
}

}  // namespace liveops

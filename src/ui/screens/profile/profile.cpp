/*
 * Shows a player's profile, the local player's own or another's, and handles the buttons on it.
 * Present loads the profile through a client; Show then stores it, fills the view and decides what
 * the viewer may do. For the own profile it also observes the caches, so that name, title and team
 * stay current. The button handlers read the stored profile, so they rely on Show having run. Most
 * of them open a popup on the root view controller, while copying a lineup is done here.
 */
#include "ui/screens/profile/profile.h"

#include "analytics/event_records.h"
#include "analytics/rudara_analytics.h"
#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "foundation/values/string_extensions.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/metagame_item_client.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player_tutorial_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/tell_player.h"
#include "ui/kit/tooltip_view.h"
#include "ui/screens/cards/player_cards.h"
#include "ui/screens/clubs/club_info_popup.h"
#include "ui/screens/clubs/user_reports_popup.h"
#include "ui/screens/common/change_player_name.h"
#include "ui/screens/common/social_share.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/consumables/consumable_info.h"
#include "ui/screens/consumables/energy_drink_info.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/lineup/deck_tabs.h"
#include "ui/screens/lineup/profile_deck_view.h"
#include "ui/screens/lineup/upgrade_card.h"
#include "ui/screens/practice/play_practice.h"
#include "ui/screens/profile/choose_title_popup.h"
#include "ui/screens/profile/team_stats_popup.h"
#include "ui/screens/season/pro_pass_popup.h"

namespace ui {

using metagame::ItemType;
using metagame::MetagamePlayerProfile;

ProfileViewController::ProfileViewController(const Services& services,
                                             std::shared_ptr<IWalletViewController> wallet,
                                             ProfileOptions options)
    : TabBarItemViewController(ProfileView::Create()),
      _services(services),
      _wallet(std::move(wallet)),
      _options(std::move(options)),
      _clubInfo(core::Make<ClubInfoPopupBuilder>(services)) {
  // Connected once for the controller's lifetime, unlike the cache observers, which Observe
  // renews.
  ProfileView& view = TView();
  view.ChangeNameClicked.Add<&ProfileViewController::OnChangeName>(this);
  view.EditTitleClicked.Add<&ProfileViewController::OnEditTitle>(this);
  view.CopyIdClicked.Add<&ProfileViewController::OnCopyId>(this);
  view.PracticeClicked.Add<&ProfileViewController::OnPractice>(this);
  view.CopyTeamClicked.Add<&ProfileViewController::OnCopyTeam>(this);
  view.ReportClicked.Add<&ProfileViewController::OnReport>(this);
  view.ClubClicked.Add<&ProfileViewController::OnClub>(this);
  view.StatsClicked.Add<&ProfileViewController::OnStats>(this);
  view.Deck().CardClicked.Add<&ProfileViewController::OnCard>(this);
  view.Deck().BoosterClicked.Add<&ProfileViewController::OnBooster>(this);
}

// Compares ids afresh on each call, so the answer follows the player cache.
bool ProfileViewController::IsLocalPlayer() const {
  return _options.PlayerId == _services->Caches->PlayerCache->PublicId();
}

// Loads as long as there is no profile, so presenting again after a failure tries once more. Once
// loaded, another player's profile is kept as it is, and the own one is observed anew.
void ProfileViewController::Present() {
  if (!_profile)
    Load();
  else if (IsLocalPlayer())
    Observe();
}

core::Task<MetagamePlayerProfile> ProfileViewController::AskForProfile() const {
  return CreateProfileClient(_services).GetPlayerProfile(_options.PlayerId, _options.Match);
}

void ProfileViewController::Load() {
  TView().ShowLoading();
  // A task that has neither failed nor succeeded changes nothing, and the view goes on showing
  // that it loads.
  AskForProfile().Then(this, [this](const core::Task<MetagamePlayerProfile>& profile) {
    if (profile.HasFailed()) return TView().ShowError();
    if (profile.HasSucceeded()) Show(profile.Get());
  });
}

// Works on a copy and gives it a new deck, so a deck shared with other holders of the profile
// stays untouched. Without a level cap the profile comes back as it was.
MetagamePlayerProfile ProfileViewController::Capped(MetagamePlayerProfile profile) const {
  if (_options.LevelCap)
    profile.ActiveDeck = std::make_shared<const metagame::Deck>(profile.ActiveDeck->Cap(_options.LevelCap));
  return profile;
}

void ProfileViewController::Show(const MetagamePlayerProfile& profile) {
  // Stored first, because ShowTitle and the observers read `_profile`.
  _profile = Capped(profile);
  const metagame::PlayerTutorialCache& tutorial = *_services->Caches->TutorialCache;
  // Changing the name and practising need both the own profile and enough progress in the
  // tutorial. Opening the club does not depend on whose profile it is.
  const bool isOwn = IsLocalPlayer();
  TView().Setup(_services, *_profile,
                {.PlayerId = _options.PlayerId,
                 .IsOwn = isOwn,
                 .CanChangeName = isOwn && tutorial.HasChangedNameInTutorial(),
                 .CanPractice = isOwn && tutorial.HasFinishedOnboarding(),
                 // While operators have clubs off, a club's page would offer what the back end refuses.
                 .CanOpenClub = _options.ClubInfoButtonEnabled && _services->Configs->ClubsConfig->Enabled});
  ShowTitle();
  if (isOwn) Observe();
  TView().TransitionEnter();
}

void ProfileViewController::Observe() {
  const metagame::MetagameCacheCollection& caches = *_services->Caches;
  const auto showTeam = [this](const auto&) { TView().SetupTeam(_services, *_profile); };
  // Drops the former connections first, so that presenting the screen repeatedly does not leave
  // several observers doing the same work.
  _observing.clear();
  _observing.push_back(
      caches.PlayerCache->AddCacheObserverCallback([this](const auto&) { UpdateProfile(); }));
  _observing.push_back(
      caches.PlayerTitlesCache->AddCacheObserverCallback([this](const auto&) { ShowTitle(); }));
  // A change of either inventory redraws the team from the stored profile; it does not ask for a
  // new one.
  _observing.push_back(caches.PlayerInventoryCache->AddCacheObserverCallback(showTeam, /*addOnly=*/true));
  _observing.push_back(
      caches.PlayerBoosterInventoryCache->AddCacheObserverCallback(showTeam, /*addOnly=*/true));
}

void ProfileViewController::UpdateProfile() {
  // Takes the result without waiting, which works only for the local player; Observe is called for
  // no one else. The cap is applied again, as the new profile comes without it.
  _profile = Capped(AskForProfile().Get());  // the player's own profile is always available
  TView().SetupHeader(_services, *_profile);
}

void ProfileViewController::ShowTitle() {
  // With titles switched off in the remote configuration, the view's title is left alone.
  if (!_services->Configuration->RemoteConfiguration().PlayerTitlesConfiguration.Enabled) return;
  const metagame::MetagamePlayerTitlesCache& titles = *_services->Caches->PlayerTitlesCache;
  // The cache knows the title of the local player only, so others' titles come from their profile.
  // A local player who owns no titles is treated the same way.
  const bool canChoose = IsLocalPlayer() && !titles.OwnedTitles().empty();
  const match::PlayerTitle& title = canChoose ? titles.EquippedTitle() : _profile->EquippedTitle;
  // There are three outcomes: a real title is shown, an empty one gives a prompt if the player has
  // titles to choose from, and otherwise the view stays as it is.
  if (!titles.IsEmptyTitle(title.Id))
    TView().SetupPlayerTitle(_services, title);
  else if (canChoose)
    TView().SetupNoSelectedTitle();
}

// Name and title

void ProfileViewController::OnChangeName() {
  RootViewController->PresentViewController(CreateChangePlayerNameViewController(_services, _wallet));
}

void ProfileViewController::OnEditTitle() {
  // No result is needed from the popup, since the titles observer calls ShowTitle after a change.
  RootViewController->PresentViewController(CreateProfileChooseTitlePopupViewController(_services));
}

void ProfileViewController::OnCopyId() { CopyText(_services, _options.PlayerId, "profile_player_id_copy"); }

void ProfileViewController::OnPractice() {
  // Not awaited: the task carries on by itself through loading, the match and the return.
  PlayPractice(RootViewController, _services, PracticeType::TimeTrial).Forget();
}

void ProfileViewController::OnClub() {
  // Needs a profile with a club, as it reads the club's id without a check.
  _clubInfo->OpenPopup(RootViewController, {_profile->Club->Id, _options.Location}).Forget();
}

void ProfileViewController::OnReport() {
  RootViewController->PresentViewController(
      CreateUserReportsPopupViewController(_services, ReportedPlayer{_options.PlayerId, *_profile}));
}

void ProfileViewController::OnStats() {
  RootViewController->PresentViewController(CreateProfileTeamStatsViewController(_services, *_profile));
}

// Others' lineups

void ProfileViewController::OnCopyTeam() {
  const metagame::PlayerInventoryCache& inventory = *_services->Caches->PlayerInventoryCache;
  // Counts the decks in front of the first locked one and treats the rest as locked: with 5 decks
  // and the first lock at index 3, the bar gets 3 open and 2 locked tabs. The bound is tested
  // first, so IsDeckLocked is not asked about an index past the end.
  int32_t unlocked = 0;
  const int32_t count = inventory.GetDeckQuantityByConfig();
  while (unlocked < count && !inventory.IsDeckLocked(unlocked)) ++unlocked;

  TooltipView& tooltip = TooltipView::Create(TView().CopyTeamButton(), 760);
  tooltip.Setup(Localizer::Localize("profile_copy_team_to"));
  DeckTabBar& decks = DeckTabBar::Create(tooltip.Bubble());
  // -1 matches no tab, so none is marked as selected.
  decks.Setup(unlocked, count - unlocked, /*selected=*/-1);
  // The tooltip may outlast this screen, so the handlers hold a Ref and check it before calling
  // back. They can use the tooltip by reference because the tab bar that owns the connections sits
  // in its bubble.
  const core::Ref<ProfileViewController> self = this;
  decks.Own(decks.Clicked.Add([self, &tooltip](int32_t tab) {
    tooltip.Hide();
    if (self) self->CopyDeck(tab);
  }));
  decks.Own(decks.LockedClicked.Add([self, &tooltip] {
    tooltip.Hide();
    if (self) self->OnLockedDeck();
  }));
  tooltip.Show();
}

void ProfileViewController::CopyDeck(int32_t tab) {
  const metagame::PlayerInventoryCache& inventory = *_services->Caches->PlayerInventoryCache;
  const metagame::Deck &own = inventory.ActiveDeck(), &copied = *_profile->ActiveDeck;
  // Checks the whole lineup before changing anything. The first item the player does not own ends
  // the copy, with a record for analytics and a message that names the item.
  for (const std::string& id : copied.ItemIds()) {
    if (inventory.HasItem(id)) continue;
    const auto cardsOf = [](const metagame::Deck& deck) {
      std::vector<metagame::PlayerItemInfo> cards;
      for (const auto& [type, card] : deck.Items) cards.push_back(*card);
      return cards;
    };
    _services->Analytics->SendDeckCopy({.PlayerItems = cardsOf(own),
                                        .ItemsToCopy = cardsOf(copied),
                                        .PlayerSkin = own.Skin,
                                        .OpponentSkin = copied.Skin,
                                        .OpponentId = _options.PlayerId,
                                        .ToIndex = tab});
    return ShowToast(_services, "copy_team_error", {_services->ItemAssets->GetItemName(id).Text});
  }
  // The tab counts among the local player's decks for the copied character, which need not be the
  // character in use. `at` throws if the tab is out of range.
  const metagame::Deck& target = *inventory.GetDecksByCharacter(copied.CharacterItemId()).at(size_t(tab));
  const auto client = CreateItemClient(_services);
  // A target deck that wears a skin has it taken off before the copy is requested; one without a
  // skin skips this request.
  if (!foundation::IsMissingId(target.Skin)) client->EquipSkin("", _options.Location, target.Id).Forget();
  client->CopyDeck(copied.EquippedItemsIds(), target.Id, "Profile Copy Deck").Forget();
  TView().Deck().PlayPopUpAnimation(0);
  // Tabs count from 0 and the message from 1, so tab 2 is announced as 3. It appears without
  // waiting for the requests above.
  ShowToast(_services, "team_copied_to", {tab + 1});
}

void ProfileViewController::OnLockedDeck() {
  // Locked decks lead to the offer of the pass, with its perks in front and no free tier.
  OfferProPass(*RootViewController, _services,
               {.Location = "CopyDeck",
                .IsAutoShow = true,
                .IsContextual = false,
                .OffersFreeTier = false,
                .IsAboutPerks = true});
}

// Cards. Purchases are for the local player, whosever profile is shown.

void ProfileViewController::OnCard(ItemType type) {
  // Uses the stored deck, so a level cap applies to the card shown. The deck must hold an item of
  // this type, as the entry is read without a check.
  const metagame::Deck& deck = *_profile->ActiveDeck;
  const metagame::ItemConfig& config = _services->Configs->ItemsConfig->GetItemConfig(deck[type]->ItemId);
  // Strings are consumables and open a page that needs the wallet; other types open the card page,
  // built from the deck.
  if (type == ItemType::STRING)
    RootViewController->PresentViewController(CreateConsumableInfoViewController(
        _services, _wallet, {.ItemId = config.Id, .Location = _options.Location}));
  else
    RootViewController->PresentViewController(
        CreateCardInfoViewController(_services, DeckCard(_services, deck, type), config));
}

void ProfileViewController::OnBooster(match::BoosterType type) {
  // Only the energy drink has a page to open, so clicks on other boosters are ignored.
  if (type != match::BoosterType::ENERGY_DRINK) return;
  ShowEnergyDrinkInfo(*RootViewController, _services, _wallet, std::string(_options.Location));
}

}  // namespace ui

/*
 * Builds the blitz menu and runs it from download to match. OpenBlitz fetches the art, then
 * presents a controller whose constructor creates the view and fills in fee, level cap, reward and
 * champion. From then on Present starts the fade and the countdown loop, and a press on the play
 * button travels through the view's PlayClicked event to Play, which signs the player up and then
 * searches for a match. Two flags steer this: _isBusy admits one Play at a time, and _isClosing,
 * set by Back, ends the countdown and stops a pending Play from going on to a match.
 */
#include "ui/screens/events/blitz.h"

#include "assets/factories/downloader.h"
#include "assets/factories/item_assets_factory.h"
#include "engine/core/delay.h"
#include "engine/core/format.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/blitz.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/leagues/metagame_leagues_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/kit/date_countdown.h"
#include "ui/kit/fx/fx_action_player.h"
#include "ui/kit/fx/fx_effects.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/character_picture.h"
#include "ui/screens/common/remote_download_popup.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/match_entry.h"
#include "ui/screens/matchmaking/match_search.h"

namespace ui {

using theme::Tone;

BlitzMainView& BlitzMainView::Create() {
  auto& view = ScreenView::Create<BlitzMainView>(
      "BlitzMainView",
      Surface({{0, theme::Rgb(0x8A3CF0)}, {0.6f, theme::Rgb(0x4A1499)}, {1, theme::Rgb(0x1C0750)}}));
  view.Fill();
  return view;
}

void BlitzMainView::Fill() {
  constexpr float panelHeight = 396, footHeight = 740;
  RectTransform& stage = RectTransform::Create("Stage", &Content());
  // The panel below is centred at 740 - 396 / 2 = 542, so its top edge lies at 740. Starting the
  // stage at 736 tucks it 4 units under that edge and leaves no gap between them.
  stage.Fill(0, footHeight - 4, 0, 250);
  // Only the first entry names std::tuple: the element type is deduced from it, and the second
  // entry is converted to that type.
  for (const auto& [sprite, size, alpha] : {std::tuple("rays", 1900.f, 0.2f), {"glow", 1300.f, 0.5f}}) {
    Image& light = theme::Place(theme::CreateIcon(stage, sprite), {}, {size, size});
    light.color = Tone::Epic.light.WithAlpha(alpha);
  }
  _champion = &CharacterPicture::Create(stage, {}, {0.86f, 2.14f});  // low enough to show both hands
  theme::RectOf(*_champion).Fill();

  theme::Lettering title = theme::Title(120);
  title.style.leastScale = 0.6f;
  Text& name = theme::Pin(theme::CreateText(Content(), "", title), {0.5f, 1}, {0, -80}, {1045, 150});
  Localizer::ApplyLocalization(&name, ToUpper(Localizer::Localize("Tournament Blitz")));
  Image& chip = theme::Pin(theme::CreatePanel(Content(), {}, theme::Chip), {0.5f, 1}, {0, -196}, {490, 72});
  _countdown = &DateCountdown::Create(chip.GetTransform(), 40);
  _countdown->SetLabel(Localizer::Localize("ends_in"));

  Image& panel = theme::CreatePanel(Content(), {}, theme::DarkPanel);
  theme::Pin(panel, {0.5f, 0}, {0, footHeight - panelHeight / 2}, {1045, panelHeight});
  theme::Lettering sentence = theme::Plain(core::Color::White, 40).Wrapped();
  sentence.style.leastScale = 0.7f;
  Text& description = theme::Pin(theme::CreateText(panel, "", sentence), {0.5f, 1}, {0, -92}, {960, 130});
  Localizer::ApplyLocalization(&description, "blitz_main_view_description", {" "});
  // Makes one captioned box and returns its empty value text, which SetupValues fills later. With
  // a width of 484, centres at -252 and 252 give spans of -494 to -10 and 10 to 494, so 20 units
  // stay free between the boxes.
  const auto box = [&](float x, std::string_view captionKey) {
    Image& made = theme::CreatePanel(panel, {}, theme::DarkRow);
    theme::Pin(made, {0.5f, 0}, {x, 112}, {484, 168});
    theme::Pin(CreateLocalizedText(made, captionKey, theme::Plain(theme::Pale, 36)), {0.5f, 1}, {0, -44},
               {450, 56});
    return &theme::Pin(theme::CreateText(made, "", theme::Strong(core::Color::White, 62)), {0.5f, 0}, {0, 58},
                       {450, 84});
  };
  _levelCap = box(-252, "blitz_level_cap_label");
  _reward = box(252, "blitz_reward_label");

  AnimatedButton& play = CreateTextButton(Content(), "Play", "", theme::ButtonStyle::Green);
  theme::Pin(play, {0.5f, 0}, {0, 166}, {680, 196}).SoundType =
      ButtonSoundType::None;  // EnterMatchmaking plays the sound
  play.Clicked.Add<&BlitzMainView::PlayClicked>(this);
  theme::Dress(theme::CaptionOf(play), theme::Caption(theme::ButtonStyle::Green, 96));
  Localizer::ApplyLocalization(&theme::CaptionOf(play), "home_play_button");
  Image& pill = theme::CreatePill(play, "", Tone::Gold);
  theme::Pin(pill, {0.5f, 1}, {0, 6}, {400, 66});
  _entryFee = &theme::CaptionOf(pill);

  // One player serves both directions: TransitionEnter runs this fade forwards and TransitionExit
  // runs it backwards, so an effect added here also plays on leaving.
  _transitionEnter = &Content().GetObject().Add<FxActionPlayer>();
  _transitionEnter->blockInput = true;
  _transitionEnter->AddAction({std::make_shared<FxAlphaEffect>(), &Content().GetObject(), 0.3});
}

// A price of zero or less shows the free entry text instead of a number. A reward of 3 reads "x3".
void BlitzMainView::SetupValues(int32_t price, int32_t levelCap, int32_t reward) {
  Localizer::ApplyLocalization(
      _entryFee.Get(),
      ToUpper(price > 0 ? Localizer::Localize("tour_entry_fee_label", {core::FormatNumber(price, "N0")})
                        : Localizer::Localize("free_entry")));
  Localizer::ApplyLocalization(_levelCap.Get(), "tournaments_card_level_cap", {levelCap});
  _reward->SetText("x" + std::to_string(reward));
}

void BlitzMainView::SetupCountdown(int64_t timeToEnd) { _countdown->SetRemainingTime(timeToEnd); }
void BlitzMainView::TransitionEnter() { _transitionEnter->Play(); }
void BlitzMainView::TransitionExit(std::function<void()> onComplete) {
  _transitionEnter->PlayReverse(0, std::move(onComplete));
}

static const std::shared_ptr<metagame::MetagameBlitzCache>& BlitzOf(const HubRef& hub) {
  return hub->Services->Caches->EventsCache->BlitzCache();
}

// Needs the blitz data and its league to be in the cache already, since both are dereferenced
// here. The values are read once, so a later change in the cache doesn't reach the view.
BlitzMainViewController::BlitzMainViewController(const HubRef& hub, Event event)
    : ScreenViewController(BlitzMainView::Create()), _hub(hub), _event(std::move(event)) {
  TView().PlayClicked.Add<&BlitzMainViewController::PlayButtonClicked>(this);
  const metagame::BlitzLeague& league = *Blitz().BlitzLeague;
  TView().SetupValues(league.EntryCost, _hub->Services->Configs->EventsConfig->GetCapLevel(league.Type),
                      league.Reward);
  const metagame::Deck& deck = _hub->Services->Caches->PlayerInventoryCache->ActiveDeck();
  TView().Champion().Setup(_hub->Services->ItemAssets->GetLook(deck.ItemIds(), deck.Skin).OnPoster());
}

// Asks the cache on every call instead of keeping a copy, so Play hands the search whatever the
// cache holds after the sign-up.
const metagame::BlitzData& BlitzMainViewController::Blitz() const { return *BlitzOf(_hub)->GetBlitzData(); }

void BlitzMainViewController::Present() {
  _hub->Wallet->AddStaticOnView(TView());
  TView().TransitionEnter();
  CountDown().Forget();
}

// Updates the time left until the screen closes. The condition runs again after each delay and
// tests self first, because IsOpen reads members of a controller that may be gone by then.
core::Task<> BlitzMainViewController::CountDown() {
  for (const core::Ref<BlitzMainViewController> self = this; self && self->IsOpen(); co_await core::Delay(0))
    self->TView().SetupCountdown(self->_event->TimeToEnd());
}

void BlitzMainViewController::Back() {
  // The exchange sets the flag and returns its old value, so a second press during the fade does
  // nothing and SelfDismiss is requested once.
  if (std::exchange(_isClosing, true)) return;
  TView().TransitionExit([self = core::Ref<BlitzMainViewController>(this)] {
    if (self) self->SelfDismiss();
  });
}

// Ended waits for a task whatever its outcome, and HasSucceeded then tells which it was, so a
// failed sign-up leads to the toast.
core::Task<> BlitzMainViewController::Play() {
  if (std::exchange(_isBusy, true)) co_return;
  const core::Task<> signUp = BlitzOf(_hub)->SignUpOnBlitz();
  co_await signUp.Ended();
  // The player may have gone back during the sign-up, and then neither a toast nor a match should
  // follow.
  if (!IsOpen()) co_return;
  if (!signUp.HasSucceeded()) {
    ShowToast(_hub->Services, _event->Ended() ? "event_ended" : "generic_request_error");
  } else {
    // Waiting for matchmaking to end keeps _isBusy set, so further presses are ignored until then.
    const core::Task<> match = EnterMatchmaking(*_hub, MatchSearch::OfBlitz(_hub->Services, Blitz()));
    co_await match.Ended();
  }
  // Reached after a failed sign-up as well as after matchmaking, which lets the player try again.
  _isBusy = false;
}

// Takes its arguments by value because the coroutine outlives the call: references could dangle
// while the download is awaited. The hub is tested again afterwards, as it may have gone in the
// meantime, and nothing opens if the download reports false.
core::Task<> OpenBlitz(HubRef hub, std::shared_ptr<metagame::EventItem> event) {
  const auto art = core::Make<assets::Downloader>(std::array<std::string, 1>{"blitzassetbundle"},
                                                  hub->Services->AssetBundleLibrary);
  const core::Task<bool> loading = DownloadBehindPopup(core::Ref<ViewController>(hub->Hub), art);
  if (!co_await loading || !hub) co_return;
  hub->Hub->PresentOnTop(core::Make<BlitzMainViewController>(hub, std::move(event)));
}

}  // namespace ui

/*
 * Decides whether to ask for a rating, asks in one of four forms that the remote configuration
 * selects, and leads willing players to the store. PresentRating drives this: a helper for each
 * form with a question yields an Answer, and the answer decides whether OpenStore runs. RatingView
 * is the form with stars; its pages fade from stars to comment to thanks, but five stars end it at
 * once. The number of requests and a made review are kept in the preferences, where
 * ShouldPresentRating reads them before the next request.
 */
#include "ui/screens/common/rating.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/environment.h"
#include "engine/core/preferences.h"
#include "engine/core/tween.h"
#include "engine/device/address_opener.h"
#include "engine/ui/enclosures.h"
#include "foundation/client/system_popups.h"
#include "foundation/device/store.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "platform/modules/observability_tools_wrapper.h"
#include "ui/framework/present_until_closed.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/theme/widgets.h"

namespace ui {

using core::Vector2;

namespace {

// Keys of stored values: under a new name, the count of requests would start again for existing
// players.
constexpr const char *kPresentedRating = "last_rating_presented", *kMadeReview = "made_first_review";

// True for emojis, and for characters that join or colour them.
bool IsEmoji(char32_t c) {
  // The first range has no upper end. Plain letters and digits, such as 0x41, fall in none of the
  // ranges and stay allowed.
  return c >= 0x1F000 || (c >= 0x2190 && c <= 0x2BFF) || c == 0x200D || c == 0x20E3 ||
         (c >= 0xFE00 && c <= 0xFE0F) || c == 0x3030 || c == 0x303D || c == 0x3297 || c == 0x3299;
}

}  // namespace

RatingView& RatingView::Create() {
  auto& view = PopupView::Create<RatingView>("RatingView", "rating_title", 880);
  view.BuildPages();
  return view;
}

// All pages lie at the same place, transparent and inactive, and Turn swaps them. Only the page
// with the stars is switched on at the end.
void RatingView::BuildPages() {
  constexpr Vector2 size{900, 680};
  for (core::Ref<Group>& page : _pages) {
    RectTransform& rect = RectTransform::Create("Page", &Panel());
    page = &rect.GetObject().Add<Group>();
    theme::Place(*page, {0, -HeaderHeight / 2}, size);
    page->alpha = 0;
    rect.GetObject().SetActive(false);
  }
  const auto text = [](Group& page, std::string_view key, float y) {
    Text& label = theme::CreateText(page, "", theme::Plain(theme::SoftInk, 46).Wrapped());
    theme::Place(label, {0, y}, {820, 180});
    Localizer::ApplyLocalization(&label, key);
  };
  const auto button = [&](Group& page, std::string_view key) -> AnimatedButton& {
    return theme::Place(CreateTextButton(page, "Submit", key, theme::ButtonStyle::Green), {0, -220},
                        {520, 150});
  };

  text(*_pages[Stars], "popup_rating_description", 200);
  for (int32_t i = 0; i < NTotalCells; ++i) {
    auto& star = theme::CreateIcon(*_pages[Stars], "star", 150).GetObject().Add<RatingStarCell>();
    // Centres the row: the stars stand at -320, -160, 0, 160 and 320, with gaps of 10 between
    // them.
    theme::Place(star, {160 * float(i - 2), 10}, {150, 150});
    star.Number = i + 1;
    star.GetObject().name = "Star" + std::to_string(star.Number);
    star.Selected.Add<&RatingView::SelectStars>(this);
    // SelectStars finds the images by index, so they must be added in the order of their numbers.
    _stars.push_back(star.GetObject().Get<Image>());
    _stars.back()->takesTouches = true;
    _stars.back()->color.a = 0;
    // The stars appear one after another: the last starts after 0.64 s and is fully visible after
    // 1.19 s.
    core::TweenTo(*_stars.back(), _stars.back()->color.a, 1, 0.55f).Delayed(0.16f * float(i));
  }
  _confirmButton = &button(*_pages[Stars], "rating_submit");
  _confirmButton->Clicked.Add<&RatingView::OnSubmitClicked>(this);

  text(*_pages[Comment], "rating_comment_description", 220);
  InputField& comment = CreateTextField(*_pages[Comment], "Comment", "rating_comment_placeholder");
  theme::Place(comment, {0, 20}, {820, 150});
  // Asked for each character, so emojis don't get into the comment.
  comment.accepts = [](char32_t character) { return !IsEmoji(character); };
  button(*_pages[Comment], "rating_submit").Clicked.Add<&RatingView::OnSubmitCommentClicked>(this);

  text(*_pages[Thanks], "rating_thanks", 0);
  _pages[Stars]->alpha = 1;
  _pages[Stars]->GetObject().SetActive(true);
  // Greys all stars and locks the submit button. It has to come after both have been created.
  SelectStars(0);
}

// Marks the first stars up to the chosen one, so 3 colours stars 1 to 3. Zero marks none and locks
// the submit button. Too high a number throws before anything has changed.
void RatingView::SelectStars(int32_t count) {
  if (count > NTotalCells)
    throw core::OutOfRange("Number of new selected cells value is greater than content's size.");
  _selected = count;
  for (int32_t i = 0; i < NTotalCells; ++i) {
    const core::Color color = i < count ? core::Color::White : theme::Tone::Grey.light;
    // Keeps the alpha, because the stars may still be fading in when the player taps one.
    _stars[i]->color = color.WithAlpha(_stars[i]->color.a);
  }
  _confirmButton->SetInteractable(count > 0);
}

// The new page starts to appear after 0.225 s, halfway through the old one's fade, and is complete
// after 0.675 s. The old page is switched off only when its fade ends, or it would vanish at once.
void RatingView::Turn(Page from, Page to) {
  constexpr float seconds = 0.45f;
  core::TweenTo(*_pages[from], _pages[from]->alpha, 0, seconds).OnEnd([page = _pages[from]] {
    page->GetObject().SetActive(false);
  });
  _pages[to]->GetObject().SetActive(true);
  core::TweenTo(*_pages[to], _pages[to]->alpha, 1, seconds).Delayed(seconds / 2);
}

// Five stars skip the other pages: the controller notes them and closes the popup. The locked
// button keeps a choice of zero from getting here.
void RatingView::OnSubmitClicked() {
  if (_selected >= NTotalCells) return FiveStarRated();
  Turn(Stars, Comment);
}

void RatingView::OnSubmitCommentClicked() {
  Turn(Comment, Thanks);
  constexpr float untilRead = 1.7f;
  // A tween without a visible effect serves as the timer. It starts together with the page's turn,
  // which leaves about a second to read the thanks.
  core::Tween::Run(*this, untilRead, [](float) {}).OnEnd([this] { Finished(); });
}

// Finished goes straight to Back, so _hasFiveStars stays false for players who gave fewer stars.
RatingViewController::RatingViewController() : PopupViewController(RatingView::Create()) {
  TView().FiveStarRated.Add<&RatingViewController::OnFiveStarRated>(this);
  TView().Finished.Add<&RatingViewController::Back>(this);
}

// Whether and how to ask

bool Rating::ShouldPresentRating() const {
  const configuration::RatingRemoteConfiguration& settings =
      _services->Configuration->RemoteConfiguration().Rating;
  const int32_t presented = core::Preferences::GetInt(kPresentedRating),
                wins = _services->Caches->PlayerCache->Profile().Wins;
  // Each of these rules a request out, whatever the number of wins: one in this session, an
  // earlier review, or the limit of requests.
  if (SessionPresentedRating || core::Preferences::GetInt(kMadeReview) > 0 ||
      presented >= settings.MaxRequests)
    return false;
  // The first request needs a minimum of wins. Later ones come at multiples: with a multiplier of
  // 10, at 20 or 30 wins but not at 25.
  if (presented == 0) return wins >= settings.FirstRatingMinWins;
  // The check for 0 avoids a division by zero.
  return settings.RatingWinMultiplier == 0 ? wins == 0 : wins % settings.RatingWinMultiplier == 0;
}

// Saved at once, so the count outlasts the program. The static flag blocks further requests until
// the next start.
void Rating::PresentedRating() const {
  SessionPresentedRating = true;
  core::Preferences::SetInt(kPresentedRating, core::Preferences::GetInt(kPresentedRating) + 1);
  core::Preferences::Save();
}

core::Task<> Rating::PresentRating(core::Ref<ViewController> screen) {
  const Rating self = *this;  // a copy, as the original may be gone when the player answers
  const configuration::RemoteConfiguration& remote = self._services->Configuration->RemoteConfiguration();
  const int32_t wins = self._services->Caches->PlayerCache->Profile().Wins;
  const auto analytics = self._services->Analytics;
  // At most one form is chosen, the first that is enabled in this order. If stars and the native
  // form are both on, the player sees the stars.
  const bool hasStars = remote.EnableCustomRatingPopup,
             hasPopup = !hasStars && remote.EnableCustomSoftRatingPopup,
             isDirect = !hasStars && !hasPopup && remote.EnableNativeRatingPopup,
             hasSystemPopup = !hasStars && !hasPopup && !isDirect && remote.EnableNativeSoftRatingPopup;
  // Returns without counting, so no request is used up while all forms are off.
  if (!hasStars && !hasPopup && !isDirect && !hasSystemPopup) co_return;

  // The direct form asks nothing, so it keeps this value and goes on to the store.
  Answer answer = Answer::Agreed;
  if (hasStars || hasPopup) {
    analytics->ShowRatingPopUp("Main Menu", wins);
    // Counted before the wait, so that the request counts even if the program ends while the popup
    // is open.
    self.PresentedRating();
    const core::Task<Answer> asked = hasStars ? AskForStars(screen) : AskInPopup(screen);
    answer = co_await asked;
  } else if (hasSystemPopup) {
    answer = co_await AskInSystemPopup();
  }
  if (hasStars) {
    analytics->ClickedRatingPopUp(answer == Answer::FiveStars);
  } else {  // with AskInPopup, PresentedRating was called above already, so the request counts twice
    if (answer == Answer::Agreed) analytics->ShowRatingPopUp("Main Menu", wins);
    self.PresentedRating();
  }
  // AskForStars also answers Declined for fewer than five stars, so those players are not sent to
  // the store.
  if (answer == Answer::Declined) co_return;
  self.OpenStore();
  // Only five stars end the requests for good. Players who merely agreed may be asked again, up to
  // the limit.
  if (answer != Answer::FiveStars) co_return;
  core::Preferences::SetInt(kMadeReview, 1);
  core::Preferences::Save();
}

// Holds the popup across the wait, as the flag is read after it has closed.
core::Task<Rating::Answer> Rating::AskForStars(core::Ref<ViewController> screen) {
  const auto popup = core::Make<RatingViewController>();
  co_await PresentUntilClosed(screen, popup);
  co_return popup->HasFiveStars() ? Answer::FiveStars : Answer::Declined;
}

// Returns while the popup is still open; the task completes when a button is pressed. Without a
// screen there is nobody to ask, which counts as declined.
core::Task<Rating::Answer> Rating::AskInPopup(core::Ref<ViewController> screen) {
  if (!screen) return core::Task<Answer>::Completed(Answer::Declined);
  using Make = GenericPopupFactory;
  core::CompletionSource<Answer> answer;
  // The callbacks hold copies of the source, because they run after this function's locals are
  // gone.
  const auto say = [&](Answer what) { return [answer, what] { answer.Complete(what); }; };
  const auto popup = core::Make<GenericPopupViewController>();
  popup->SetupTwoButtons(
      {Localizer::Localize("game_name"), Localizer::Localize("popup_rating_description")},
      Make::CreateCancelButton(ToFirstUpper(Localizer::Localize("popup_button_no")), say(Answer::Declined)),
      Make::CreateConfirmButton(ToFirstUpper(Localizer::Localize("popup_button_yes")), say(Answer::Agreed)),
      Make::CreateCloseButton(say(Answer::Declined)));
  screen->PresentViewController(popup);
  return answer.GetTask();
}

core::Task<Rating::Answer> Rating::AskInSystemPopup() {
  core::CompletionSource<Answer> answer;
  const foundation::NativePopups popups(std::make_shared<foundation::SystemPopups>());
  popups.ShowDialog("", Localizer::Localize("popup_rating_description").Text,
                    ToUpper(Localizer::Localize("popup_button_yes")).Text,
                    ToFirstUpper(Localizer::Localize("popup_button_no")).Text,
                    [answer](foundation::NativeDialogResponse response) {
                      // Any response other than Yes counts as declined.
                      answer.Complete(response == foundation::NativeDialogResponse::Yes ? Answer::Agreed
                                                                                        : Answer::Declined);
                    });
  return answer.GetTask();
}

// Prefers the store's own review flow if it is enabled and available, else opens the web page. The
// flow isn't awaited, so PresentRating goes on at once.
void Rating::OpenStore() const {
  const bool isWanted = _services->Configuration->RemoteConfiguration().RatingConfig.enableNativeAndroid;
  const auto review = isWanted && _services->Store ? _services->Store->Review() : nullptr;
  if (review)
    Review(review).Forget();
  else
    device::MakeAddressOpener()->Open(core::Environment::At("web").Url() + "/rate");
}

// Takes the pointer by value, which keeps the review object alive across both waits. The flow must
// have been requested successfully before it can be launched.
core::Task<> Rating::Review(std::shared_ptr<foundation::IStoreReview> review) {
  using foundation::StoreReviewError;
  const auto hasFailed = [](const char* step, StoreReviewError error) {
    if (error == StoreReviewError::NoError) return false;
    platform::ObservabilityToolsWrapper::LogError(
        std::string("Android rating - ") + step + " failed:" + std::string(core::Name(error)), {});
    return true;
  };
  if (hasFailed("RequestReviewFlow", co_await review->RequestReviewFlow())) co_return;
  // The result is dropped, as nothing follows; the call is there to log an error.
  hasFailed("LaunchReviewFlow", co_await review->LaunchReviewFlow());
}

}  // namespace ui

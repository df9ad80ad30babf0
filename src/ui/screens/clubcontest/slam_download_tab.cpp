/*
 * Fills the slam's place in the social hub while its asset bundle is being downloaded. The
 * constructor starts the download, and the notice shows it as loading or, after a failure, as a
 * connection error with a retry. Once the assets are ready, the social hub is asked to rebuild its
 * tabs.
 */
#include "ui/screens/clubcontest/slam_download_tab.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/dispatch_queue.h"
#include "ui/kit/loading_notice.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/remote_download_popup.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/social/social_hub.h"

namespace ui {

static RegularView& CreateClubSlamDownloadTabView() {
  RectTransform& whole = RectTransform::Create("ClubSlamDownloadTabView", nullptr);
  whole.Fill();
  return whole.GetObject().Add<RegularView>();
}

ClubSlamDownloadTabViewController::ClubSlamDownloadTabViewController(const HubRef& hub)
    : SocialHubTab(CreateClubSlamDownloadTabView()),
      _hub(hub),
      _art(core::Make<assets::ClubSlamAssetsFactory>(hub->Services->AssetBundleLibrary)),
      _notice(&LoadingNotice::Create(TView())) {
  using Self = ClubSlamDownloadTabViewController;
  // All three events are connected before Download is called, so that a result raised during that
  // call is not missed.
  _notice->RetryClicked.Add<&Self::Download>(this);
  _art->AssetsReady.Add<&Self::OnReady>(this);
  _art->DownloadFailed.Add<&Self::OnFailed>(this);
  Download();
}

std::shared_ptr<ClubSlamDownloadTabViewController> CreateClubSlamDownloadTabViewController(
    const HubRef& hub) {
  return core::Make<ClubSlamDownloadTabViewController>(hub);
}

LocalizedString ClubSlamDownloadTabViewController::GetName() const {
  return Localizer::Localize("club_slam_name");
}

// Runs at the start and on each retry. The notice changes first, so a failure reported at once by
// the download still ends up on screen.
void ClubSlamDownloadTabViewController::Download() {
  _notice->ShowLoading();
  _art->DownloadAssetBundle();
}

// Shows the download in a popup, unless operators let players wait on this tab. Players may hide the popup.
void ClubSlamDownloadTabViewController::Present() {
  const bool waitsHere =
      _hub->Services->Configuration->RemoteConfiguration().BackgroundDownloadQueue.ClubSlamFallback;
  // The download began in the constructor and may have ended before the tab is presented. In that
  // case no popup opens, and an error already on the notice stays with its retry.
  if (waitsHere || !_art->IsDownloadOngoing()) return;
  _notice->ShowLoading();  // replaces an earlier error: the download still runs
  DownloadBehindPopup(
      RootViewController, *_art,
      {.Title = "download_club_slam_title", .Headline = {}, .Description = "download_club_slam_description"},
      WhileDownloading::Hide)
      .Forget();
}

// Posted, because UpdateTabs removes this tab, and the social hub may still be creating its tabs.
void ClubSlamDownloadTabViewController::OnReady() {
  // Captures the hub instead of this, since the tab may be gone when the job runs. By then the
  // player may also have left the social hub, so each step is checked before UpdateTabs is called.
  core::DispatchQueue::Post([hub = _hub] {
    if (hub && hub->Hub && hub->Hub->IsShown(MainHubTab::Social))
      hub->Hub->GetViewControllerByType<SocialHubViewController>()->UpdateTabs();
  });
}

void ClubSlamDownloadTabViewController::OnFailed() { _notice->ShowConnectionError(); }

}  // namespace ui

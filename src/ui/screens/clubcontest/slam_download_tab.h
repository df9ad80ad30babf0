#pragma once

#include "assets/factories/club_slam_assets_factory.h"
#include "ui/screens/social/social_tabs.h"

namespace ui {

class LoadingNotice;

// Takes the place of the slam's tab until its art is downloaded.
class ClubSlamDownloadTabViewController final : public SocialHubTab<RegularView> {
 public:
  explicit ClubSlamDownloadTabViewController(const HubRef& hub);

  LocalizedString GetName() const override;

 protected:
  void Present() override;

 private:
  void Download();
  void OnReady();
  void OnFailed();

  const HubRef _hub;
  const std::shared_ptr<assets::ClubSlamAssetsFactory> _art;
  core::Ref<LoadingNotice> _notice;
};

std::shared_ptr<ClubSlamDownloadTabViewController> CreateClubSlamDownloadTabViewController(const HubRef& hub);

}  // namespace ui

#pragma once

#include "platform/api/i_platform_networking.h"
#include "platform/links/link_records.h"

namespace platform {

// The web service for short links, installs and the maker's promotions. Errors contain its answer.
class DeepLinkApi final : public core::Object {
 public:
  template <class T>
  using Answer = core::Task<Result<T>>;

  explicit DeepLinkApi(std::shared_ptr<IPlatformNetworking> networking)
      : _networking(std::move(networking)) {}

  Answer<DeepLink> CreateDeepLink(const CreateDeepLinkRequest& request) const;
  Answer<DeepLink> GetDeepLink(const std::string& shortId) const;

  // Succeeds if the service has the install, even if its answer doesn't contain it.
  Answer<InstallEvent> CreateInstallEvent(const CreateInstallEventRequest& request) const;
  Answer<void> SendInstallAttribution(const TrackInstallAttributionRequest& request) const;
  Answer<std::vector<InstallEvent>> ListInstalls(const Device& device) const;
  Answer<void> DeleteInstalls(const Device& device) const;

  Answer<CrossPromoClickLink> CreateCrossPromoClickLink(
      const CreateCrossPromoClickLinkRequest& request) const;
  Answer<CrossPromoClickLink> GetClickLinkById(const std::string& clickLinkId) const;
  Answer<CrossPromoCampaign> CreateCrossPromoCampaign(const CreateCrossPromoCampaignRequest& request) const;

 private:
  // Returns the answer's `member`. If that is missing, returns an error, or an empty record if `isNeeded` is
  // false.
  template <class T>
  Answer<T> Ask(NetworkRequest request, const char* member, bool isNeeded = true) const;
  Answer<void> Tell(NetworkRequest request) const;

  const std::shared_ptr<IPlatformNetworking> _networking;
};

}  // namespace platform

#pragma once

#include "platform/api/i_platform_networking.h"
#include "platform/links/link_records.h"

namespace platform {

// The service of short links, installs and the maker's promotions. An error says what it answered.
class DeepLinkApi final : public core::Object {
 public:
  template <class T>
  using Answer = core::Task<Result<T>>;

  explicit DeepLinkApi(std::shared_ptr<IPlatformNetworking> networking)
      : _networking(std::move(networking)) {}

  Answer<DeepLink> CreateDeepLink(const CreateDeepLinkRequest& request) const;
  Answer<DeepLink> GetDeepLink(const std::string& shortId) const;

  // Success: the service has it, even if its answer says nothing of it.
  Answer<InstallEvent> CreateInstallEvent(const CreateInstallEventRequest& request) const;
  Answer<void> SendInstallAttribution(const TrackInstallAttributionRequest& request) const;
  Answer<std::vector<InstallEvent>> ListInstalls(const Device& device) const;
  Answer<void> DeleteInstalls(const Device& device) const;

  Answer<CrossPromoClickLink> CreateCrossPromoClickLink(
      const CreateCrossPromoClickLinkRequest& request) const;
  Answer<CrossPromoClickLink> GetClickLinkById(const std::string& clickLinkId) const;
  Answer<CrossPromoCampaign> CreateCrossPromoCampaign(const CreateCrossPromoCampaignRequest& request) const;

 private:
  // What the answer has under that name. Where nobody needs it, an empty record is as good.
  template <class T>
  Answer<T> Ask(NetworkRequest request, const char* member, bool isNeeded = true) const;
  Answer<void> Tell(NetworkRequest request) const;

  const std::shared_ptr<IPlatformNetworking> _networking;
};

}  // namespace platform

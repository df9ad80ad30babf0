#pragma once

#include "engine/core/task.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/framework/client_services.h"
#include "ui/kit/screen_view.h"

namespace ui {

// Lets somebody who has played before log in with a provider that their account is linked to.
class LoginScreenView : public ScreenView {
 public:
  static LoginScreenView& Create();

  core::Event<metagame::MetagameSyncProviderType> ConnectClicked;

  void AddProvider(metagame::MetagameSyncProviderType type, const std::string& nameKey);
  void SetAllButtonsEnabled(bool enabled);

 private:
  core::Ref<RectTransform> _buttons;
};

class LoginScreenViewController final : public ViewControllerImplementation<LoginScreenView> {
 public:
  explicit LoginScreenViewController(const Services& services);

  // Returns the enabled login providers. If there are none, this screen would be empty.
  static std::vector<metagame::MetagameSyncProviderType> ProvidersOf(const Services& services);

 protected:
  void Present() override;

 private:
  void OnBack();
  void OnConnect(metagame::MetagameSyncProviderType type) { Connect(type).Forget(); }
  core::Task<> Connect(metagame::MetagameSyncProviderType type);

  const Services _services;
};

std::shared_ptr<LoginScreenViewController> CreateLoginScreenViewController(const Services& services);

}  // namespace ui

#pragma once

#include "engine/core/json.h"
#include "engine/core/task.h"
#include "foundation/device/native_popups.h"

namespace foundation {

class IUrlOpener;

struct PanicSystemConfig {
  bool Enabled = false;
  std::string Title, Message;
  std::string RedirectToUrl;  // opened by the positive button; if empty, there is only one button
  std::string PositiveButton, NegativeButton;
};

// Lets operators show a notice to every player, without a new build.
class PanicSystem : public core::Object {
 public:
  static constexpr std::string_view kScope = "panic-system";
  // Fetches a scope of the online configuration. Null if the scope is missing or out of reach.
  using FetchScope = std::function<core::Task<json::Value>(std::string_view scope, core::CancelToken token)>;

  PanicSystem(FetchScope fetchScope, NativePopups popups, std::shared_ptr<IUrlOpener> urlOpener);
  ~PanicSystem() override { _disposal.Cancel(); }

  const PanicSystemConfig& Config() const { return _config; }
  core::Task<> Refresh(core::CancelToken token = {});  // shows the notice, if there is one

 private:
  void Show() const;

  const FetchScope _fetchScope;
  const NativePopups _popups;
  const std::shared_ptr<IUrlOpener> _urlOpener;
  core::CancelSource _disposal;
  PanicSystemConfig _config;
};

}  // namespace foundation

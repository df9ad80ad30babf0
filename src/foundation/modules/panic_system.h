#pragma once

#include "engine/core/json.h"
#include "engine/core/task.h"
#include "foundation/device/native_popups.h"

namespace foundation {

class IUrlOpener;

struct PanicSystemConfig {
  bool Enabled = false;
  std::string Title, Message;
  std::string RedirectToUrl;  // what the positive button opens; without one there is a single button
  std::string PositiveButton, NegativeButton;
};

// Lets the operators put a notice before every player, without a new build.
class PanicSystem : public core::Object {
 public:
  static constexpr std::string_view kScope = "panic-system";
  // Asks the online configuration for a scope. Null when it has none, or none could be had.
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

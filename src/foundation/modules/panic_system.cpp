/*
 * Fetches a notice from the online configuration and shows it as a native popup if it is enabled.
 * Refresh awaits the scope, converts it with Read and calls Show, which picks a plain message or,
 * with a redirect address, a dialog.
 */
#include "foundation/modules/panic_system.h"

#include "engine/core/fields.h"
#include "foundation/network/url_opener.h"

FIELDS(foundation::PanicSystemConfig, {"Enabled", &R::Enabled}, {"Title", &R::Title},
       {"Message", &R::Message}, {"RedirectToUrl", &R::RedirectToUrl}, {"PositiveButton", &R::PositiveButton},
       {"NegativeButton", &R::NegativeButton})

namespace foundation {

static PanicSystemConfig Read(const json::Value& scope) {
  if (!scope.IsObject()) return {};
  try {
    return json::Read<PanicSystemConfig>(scope, json::Lenient, PanicSystem::kScope);
  } catch (const core::Error&) {
    return {};  // an empty configuration shows nothing
  }
}

PanicSystem::PanicSystem(FetchScope fetchScope, NativePopups popups, std::shared_ptr<IUrlOpener> urlOpener)
    : _fetchScope(std::move(fetchScope)), _popups(std::move(popups)), _urlOpener(std::move(urlOpener)) {
  if (!_fetchScope) throw core::Argument("the panic system needs the online configuration");
}

core::Task<> PanicSystem::Refresh(core::CancelToken token) {
  const core::CancelSource linked{_disposal.Token(), token};
  const json::Value scope = co_await _fetchScope(kScope, linked.Token());
  // Checked before any member is touched: a cancelled refresh keeps the earlier configuration and
  // shows nothing.
  if (linked.IsCancelled()) co_return;
  _config = Read(scope);
  if (_config.Enabled) Show();
}

void PanicSystem::Show() const {
  const PanicSystemConfig& config = _config;
  if (config.RedirectToUrl.empty()) {
    _popups.ShowMessage(config.Title, config.Message, config.PositiveButton);
    return;
  }
  // The callback owns copies of the opener and the address, so an answer given after another
  // Refresh, or after this object is gone, still opens the address that was shown for.
  _popups.ShowDialog(config.Title, config.Message, config.PositiveButton, config.NegativeButton,
                     [opener = _urlOpener, url = config.RedirectToUrl](NativeDialogResponse response) {
                       if (response == NativeDialogResponse::Yes) opener->OpenUrl(url);
                     });
}

}  // namespace foundation

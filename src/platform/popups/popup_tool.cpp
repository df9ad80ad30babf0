#include "platform/popups/popup_tool.h"

#include "foundation/device/current_device.h"
#include "platform/popups/scheduler.h"
#include "platform/popups/tool_log.h"
#include "platform/popups/web_view_controller.h"

namespace platform {

PopupTool::PopupTool(PopupProfile profile, PTConfig config)
    : _context(std::make_shared<PopupContext>(PopupContext{std::move(profile), std::move(config), nullptr})) {
  SetUp();
}

void PopupTool::SetUp() {
  PopupProfile& own = _context->profile;
  PTConfig& game = _context->config;
  if (foundation::CurrentDevice().apiLevel <= 20) {
    ToolLog::Warning("This device is too old for popups");
    return own.events->SendEvent("not-supported",
                                 {{"system_version", foundation::CurrentDevice().systemVersion}});
  }
  std::error_code error;
  std::filesystem::create_directories(own.folder, error);
  if (error) {
    ToolLog::Error("There is no room for popups: {reason}", {error.message()});
    return own.events->SendEvent("create-root-directory-failed", {{"exception", error.message()}});
  }
  const bool isNative = game.webViewController != nullptr;
  if (!isNative) game.webViewController = core::Make<WebViewController>(own.events, game.gameSchemes);
  if (game.delayToClose < 0) game.delayToClose = isNative ? 0 : 1;
  if (game.delayToCloseAfterCTA < 0) game.delayToCloseAfterCTA = isNative ? 0 : 15;
  if (own.seller) _context->offers = core::Make<OffersManager>(own);

  if (game.getCurrentLanguageId) own.events->CurrentLanguage = game.getCurrentLanguageId();
  own.events->CurrentChosenRenderer = game.webViewController->Name();
  own.resources->OnResourceDownloaded.Add<&PopupTool::OnResourcesDownloaded>(this);
  own.resources->OnResourceErrorDownload.Add<&PopupTool::OnResourceErrorDownload>(this);
  _scheduler = std::make_unique<Scheduler>(*this, _context);
  own.events->SendEvent("sdk-initialized");
  UpdatePopupList(game.popupIds);
}

PopupTool::~PopupTool() = default;

void PopupTool::ShowPopup(const std::string& popupId, const std::string& impression) {
  _context->profile.events->SendEvent("impression-requested",
                                      {{"popup_id", popupId}, {"impression", impression}});
  Request(popupId, impression);
}

void PopupTool::Request(const std::string& popupId, const std::string& impression) {
  const PTConfig& game = _context->config;
  if (game.getCurrentLanguageId) _context->profile.events->CurrentLanguage = game.getCurrentLanguageId();
  if (_scheduler) _scheduler->ShowPopup(popupId, impression);
}

void PopupTool::ForceShowPopup(const std::string& popupId) {
  if (_scheduler) _scheduler->ForceShowPopup(popupId);
}

bool PopupTool::HasPendingPopups() const { return _scheduler && _scheduler->HasPendingPopups(); }
bool PopupTool::PopupVisible() const { return _scheduler && _context->config.webViewController->IsVisible(); }

void PopupTool::HidePopup() {
  if (_scheduler) _scheduler->TryHidePopup();
}

void PopupTool::UpdatePopupList(const std::vector<std::string>& popupIds) {
  UpdatePopupsToDownload({"unknown", popupIds});
}

void PopupTool::UpdatePopupsToDownload(const PopupListUpdate& update) {
  _lists.Update(update);
  Download(update.PopupIds);
}

void PopupTool::OverridePopupsToDownload(const PopupListUpdate& update) {
  _lists.Override(update);
  Download(update.PopupIds);
}

void PopupTool::RemovePopupsToDownload(const PopupListUpdate& update) { _lists.Remove(update); }

std::vector<std::string> PopupTool::GetPopupListBySource(const std::string& source) const {
  return _lists.GetPopupListBySource(source);
}

void PopupTool::RegistryOnDownloadCallback(const std::string& source, DownloadCallbacks callbacks) {
  _lists.Registry(source, std::move(callbacks));
}

void PopupTool::Download(const std::vector<std::string>& popupIds) {
  if (!_scheduler) return;
  _scheduler->AddKnownPopups(popupIds);
  _context->profile.resources->UpdatePopupsToDownload(popupIds);
}

void PopupTool::ResetCachedPopups() {
  _context->profile.resources->ResetCache();
  Download(_lists.All());
}

void PopupTool::SetNetworkEnabled(bool enabled) {
  if (!_scheduler) return;
  _context->profile.resources->SetDownloadEnabled(enabled);
  _scheduler->SetNetworkEnabled(enabled);
}

void PopupTool::RetryPopups() {
  if (_scheduler) _scheduler->DequeueNextPopup();
}

bool PopupTool::IsPopupDownloaded(const std::string& popupId) const {
  const auto& ids = _context->config.popupIds;
  const bool isKnown = _context->profile.tellsDownloads || std::ranges::find(ids, popupId) != ids.end();
  return _scheduler && isKnown && _context->profile.resources->GetPopupDataById(popupId);
}

void PopupTool::OnResourcesDownloaded(const OnResourceDownloadedEventArgs& args) {
  const PopupContext& context = *_context;
  context.profile.events->SendEvent("popup-success", {{"popup_id", args.Data->Id}});
  _lists.TellDownloaded(args.Data->Id);
  RetryPopups();
  if (args.DownloadQueueCount > 0) return;
  context.profile.events->SendEvent("get-popups-success");
  if (context.config.onReady) context.config.onReady();
}

void PopupTool::OnResourceErrorDownload(const OnResourceErrorDownloadEventArgs& args) {
  _lists.TellError(args.Id, args.ErrorMessage);
}

}  // namespace platform

#include "platform/popups/popup_tool.h"

#include "foundation/device/current_device.h"
#include "platform/popups/live_ops_log.h"
#include "platform/popups/scheduler.h"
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
    LiveOpsLog::Warning("This device is too old for popups");
    return own.events->SendEvent("not-supported",
                                 {{"system_version", foundation::CurrentDevice().systemVersion}});
  }
  std::error_code error;
  std::filesystem::create_directories(own.folder, error);
  if (error) {
    LiveOpsLog::Error("There is no room for popups: {reason}", {error.message()});
    return own.events->SendEvent("create-root-directory-failed", {{"exception", error.message()}});
  }
  const bool isNative = game.webViewController != nullptr;
  if (!isNative) game.webViewController = core::Make<WebViewController>(own.events, game.gameSchemes);
  if (game.delayToClose < 0) game.delayToClose = isNative ? 0 : 1;
  if (game.delayToCloseAfterCTA < 0) game.delayToCloseAfterCTA = isNative ? 0 : 15;
  if (own.seller) _context->offers = core::Make<OffersManager>(own);

  own.events->UpdateLanguage(game.getCurrentLanguageId);
  own.events->CurrentChosenRenderer = game.webViewController->Name();
  own.resources->OnResourceDownloaded.Add<&PopupTool::OnResourcesDownloaded>(this);
  own.resources->OnResourceErrorDownload.Add<&PopupTool::OnResourceErrorDownload>(this);
  _scheduler = std::make_unique<Scheduler>(*this, _context);
  _scheduler->OnGivenUp.Add<&PopupTool::OnPopupGivenUp>(this);
  OnShowSuccess.Add<&PopupTool::OnPopupWasShown>(this);
  own.events->SendEvent("sdk-initialized");
  UpdatePopupList(game.popupIds);
}

PopupTool::~PopupTool() = default;

void PopupTool::ShowPopup(const std::string& popupId, const std::string& impression) {
  const std::shared_ptr<PopupEvents> events = _context->profile.events;
  const std::string id = popupId;  // a listener may destroy the tool, and the caller's text
  events->SendEvent("impression-requested", {{"popup_id", id}, {"impression", impression}});
  try {
    Request(id, impression);
  } catch (const std::exception& error) {
    LiveOpsLog::Error("The popup \"{popup}\" can't be requested: {reason}", {id, error.what()});
    events->SendEvent("show-popups-failed",
                      {{"reason", "exception-thrown"}, {"popup_id", id}, {"exception", error.what()}});
  }
}

void PopupTool::Request(const std::string& popupId, const std::string& impression) {
  _context->profile.events->UpdateLanguage(_context->config.getCurrentLanguageId);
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

core::Task<int32_t> PopupTool::DownloadPopupsWithTag(std::string tag) {
  const PopupProfile& own = _context->profile;
  std::vector<std::string> ids;
  if (_scheduler && own.service) try {
      const auto asking =
          own.service->GetPopupIdsWithTags(own.events->UpdateLanguage(_context->config.getCurrentLanguageId));
      PopupTags answer = co_await asking;
      ids = std::move(answer.tags[tag].ids);
    } catch (const std::exception& error) {
      LiveOpsLog::Error("Nobody can say which popups have the tag {tag}: {reason}", {tag, error.what()});
    }
  const core::Task<> arriving = _tags.AwaitDownloads(tag, ids);
  UpdatePopupsToDownload({"tags", ids});
  for (const std::string& id : ids)
    if (own.resources->GetPopupDataById(id)) _tags.OnResourceDownloaded(id);
  co_await arriving;

  if (!_tags.HasPopups(tag)) {
    const core::InvalidOperation error("No popups were downloaded");
    OnDownloadPopupTagError(tag, error.what());
    throw error;
  }
  const int32_t count = GetPendingPopupsByTag(tag);
  OnDownloadPopupTagSuccess(tag, count);
  co_return count;
}

void PopupTool::ShowPopupsWithTag(const std::string& tag, const ShowPopupByTagCallbacks& callbacks) {
  if (!_scheduler) return;
  for (const std::string& id : _tags.TrackUnshown(tag, callbacks)) _scheduler->EnqueuePopupWithTag(id);
}

void PopupTool::OnPopupWasShown(const ShowSuccessArgs& args) { _tags.OnShowSuccess(args.PopupId); }
void PopupTool::OnPopupGivenUp(const std::string& popupId, const std::string& error) {
  _tags.OnPopupShowError(popupId, error);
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

bool PopupTool::IsNetworkEnabled() const { return _scheduler && _scheduler->IsNetworkEnabled(); }

void PopupTool::RetryPopups() {
  if (_scheduler) _scheduler->DequeueNextPopup();
}

bool PopupTool::IsPopupDownloaded(const std::string& popupId) const {
  const auto& ids = _context->config.popupIds;
  const bool isKnown = _context->profile.knowsAllPopups || std::ranges::find(ids, popupId) != ids.end();
  return _scheduler && isKnown && _context->profile.resources->GetPopupDataById(popupId);
}

void PopupTool::OnResourcesDownloaded(const OnResourceDownloadedEventArgs& args) {
  const core::Ref<PopupTool> self = this;
  const PopupContext& context = *_context;
  context.profile.events->SendEvent("popup-success", {{"popup_id", args.Data->Id}});
  _lists.TellDownloaded(args.Data->Id);
  if (self) _tags.OnResourceDownloaded(args.Data->Id);
  if (self) RetryPopups();
  if (!self || args.DownloadQueueCount > 0) return;
  context.profile.events->SendEvent("get-popups-success");
  if (context.config.onReady) context.config.onReady();
}

void PopupTool::OnResourceErrorDownload(const OnResourceErrorDownloadEventArgs& args) {
  const core::Ref<PopupTool> self = this;
  _lists.TellError(args.Id, args.ErrorMessage);
  if (self) _scheduler->OnResourceErrorDownload(args.Id, args.ErrorMessage);
  if (self) _tags.OnResourceErrorDownload(args.Id);
}

}  // namespace platform

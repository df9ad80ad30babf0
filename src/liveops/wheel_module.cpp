/*
 * Fetches wheel groups, shows them and keeps their tickets up to date. GetWheels splits the groups
 * into passive ones, which ShowPassiveWheel can display, and triggered ones, whose events it
 * registers with the triggering module. While a group is on display, _visibleGroup and
 * _visibleWheel point to it; Spin and PurchasePremiumTicket work only on that visible wheel. Much
 * can change during a co_await, so the coroutines hold shared pointers to what they need
 * afterwards. Initialize must come first, because every report goes through the analytics it
 * creates.
 */
#include "liveops/wheel_module.h"

#include "engine/core/guard.h"
#include "engine/core/json.h"
#include "foundation/network/secure_networking.h"
#include "foundation/security/unique_id.h"
#include "liveops/queue_module.h"
#include "liveops/triggering_module.h"
#include "platform/api/player_headers.h"

namespace liveops {

using foundation::SecureNetworking;

namespace {

std::string NewTraceId() { return foundation::UniqueId::Generate().ToString(); }

std::string_view TypeName(const WheelSpinError& error) {
  switch (error.Type) {
    case WheelSpinErrorType::InvalidWheelId: return "invalid_id";
    case WheelSpinErrorType::NoTicketAvailable: return "no_ticket_available";
    case WheelSpinErrorType::InvalidTicket: return "invalid_ticket";
    case WheelSpinErrorType::NoVisibleWheel: return "no_visible_wheel";
    default: return "error";
  }
}

// NoVisibleWheel has no case of its own, so it is reported as "undefined-error", like
// UndefinedError; the error's message tells them apart.
std::string_view TypeName(const WheelPurchaseError& error) {
  switch (error.Type) {
    case WheelPurchaseErrorType::IAPUndefinedError: return "iap-undefined-error";
    case WheelPurchaseErrorType::IAPCancel: return "iap-cancel";
    case WheelPurchaseErrorType::IAPFail: return "iap-fail";
    case WheelPurchaseErrorType::IAPPending: return "iap-pending";
    case WheelPurchaseErrorType::ConfirmPurchaseError: return "confirm-purchase-error";
    default: return "undefined-error";
  }
}

IWheelModule::Wheels ReadWheels(const http::Response& response) {
  IWheelModule::Wheels wheels;
  const json::Value groups = json::Parse(response.body, "wheels").At("grouped_wheels");
  for (const json::Value& group : groups.Items()) wheels.push_back(ReadGroupedWheel(group));
  return wheels;
}

}  // namespace

core::Task<bool> WheelModule::Initialize(const LiveopsOptions& options, core::CancelToken) {
  _options = options;
  _analytics.emplace(options);
  options.Queue->AddExecutor(ActionType::Wheel);
  return core::Task<bool>::Completed(true);
}

void WheelModule::Send(const std::string& event, platform::AnalyticsParameters parameters) const {
  // A visible wheel implies a visible group: Show sets the wheel while a Showing holds the group,
  // and the end of the Showing clears both. That is why the group is used here without a check.
  if (_visibleWheel) {
    parameters["content_id"] = _visibleGroup->Group->Id;
    const std::pair<const char*, std::string> facts[] = {
        {"wheel_id", _visibleWheel->Id},
        {"wheel_group_id", _visibleGroup->Group->Id},
        {"wheel_category", _visibleWheel->IsFree() ? "free" : "premium"}};
    // Values given by the caller win. A spin requested for a wheel other than the visible one thus
    // keeps the requested wheel_id, while content_id is always that of the visible group.
    for (const auto& [name, value] : facts)
      if (!parameters.contains(name)) parameters[name] = value;
  }
  _analytics->SendEvent(event, std::move(parameters));
}

core::Task<> WheelModule::GetWheels(core::CancelToken token) {
  const auto self = shared_from_this();
  const std::string trace = NewTraceId();
  Send("liveops_sdk:wheel:get_wheels", {{"liveops_trace_id", trace}});
  const SecureNetworking::Request request{
      .url = _options.Address,
      .path = "api/v1/games/" + std::to_string(_options.GameId) + "/player/" + _options.PlayerId + "/wheels",
      .queryParameters = http::Headers{{"platform", "PLATFORM_ANDROID"}},
      .headers = {{"Authorization", _apiToken},
                  {"liveops-trace-id", trace},
                  {platform::PlayerIdHeader, _options.PlayerId},
                  {platform::PlayerTokenHeader, _options.AccessToken()}}};
  // This wait is outside the try block, so an exception from it, such as a cancellation, leaves
  // without a get_wheels_error event.
  const http::Response response = co_await http::Send(SecureNetworking::CreateRequest(request, "GET"), token);
  std::string reason = response.HasAnswer() ? response.body : "response is null";
  // The success path ends in co_return, so whatever gets past this block is a failure. If a
  // successful answer can't be read, the reason becomes the reader's message while the status
  // stays, for example, 200.
  if (SecureNetworking::IsSuccess(response)) try {
      Wheels wheels = ReadWheels(response);
      // By now the whole answer has been read, so an unreadable one leaves the earlier lists and
      // the display untouched.
      KeepVisible(wheels);
      Send("liveops_sdk:wheel:get_wheels_success", {{"liveops_trace_id", trace}});
      // Passive groups move to the front and both parts keep their order. With A and C passive, A,
      // B, C becomes A, C, B; others then starts at B, so _triggered gets B and _passive gets A
      // and C.
      const auto others =
          std::ranges::stable_partition(wheels, [](const auto& group) { return group->Group->IsPassive; });
      _triggered.assign(others.begin(), others.end());
      _passive.assign(wheels.begin(), others.begin());
      _hasWheels = true;
      for (const auto& group : _triggered)
        for (const std::string& event : group->Group->TriggerEvents)
          _options.Triggering->RegistryEvent(event, "wheel-api");
      // Runs after the lists are stored, so a listener that asks for PassiveWheels gets the new
      // ones.
      core::Guarded("a listener of the wheels", [this] { OnPassiveWheelsUpdated(_passive); });
      co_return;
    } catch (const core::Error& error) {
      reason = error.what();
    }
  const std::string status = std::to_string(response.status);
  Send("liveops_sdk:wheel:get_wheels_error",
       {{"error_message", reason}, {"http_error_status", status}, {"liveops_trace_id", trace}});
  throw GetWheelsFailedException("Error fetching wheels data. Error Code: " + status +
                                 ". Message: " + reason + ". TraceID: " + trace);
}

// The wheel on display keeps its object, which gets the new contents.
void WheelModule::KeepVisible(const Wheels& newer) {
  for (const auto& group : newer) {
    if (!_visibleGroup || group->Group->Id != _visibleGroup->Group->Id) continue;
    _visibleGroup = group;
    // The new contents are copied into the old object, and the new group is then pointed at that
    // object. The controller and a waiting Spin, which hold the old pointer, so share the same
    // tickets as the group.
    for (auto* wheel : {&group->FreeWheel, &group->PremiumWheel})
      if (*wheel && _visibleWheel && (*wheel)->Id == _visibleWheel->Id) {
        *_visibleWheel = **wheel;
        *wheel = _visibleWheel;
      }
  }
}

// Marks a group as visible while this object exists.
struct WheelModule::Showing {
  Showing(WheelModule& module, std::shared_ptr<GroupedWheelMetadata> group) : module(module) {
    module._visibleGroup = std::move(group);
  }
  // Also runs when the coroutine ends by an exception, so a failed display doesn't block the next
  // one.
  ~Showing() {
    module._visibleGroup = nullptr;
    module._visibleWheel = nullptr;
  }
  WheelModule& module;
};

core::Task<> WheelModule::ShowPassiveWheel(std::string groupedWheelId) {
  const auto self = shared_from_this();
  const platform::AnalyticsParameters source{{"wheel_group_id", groupedWheelId},
                                             {"source_of_impression", "passive"}};
  Send("liveops_sdk:wheel:show_passive_requested", source);
  const auto found =
      std::ranges::find_if(_passive, [&](const auto& group) { return group->Group->Id == groupedWheelId; });
  if (found == _passive.end()) {
    const std::string reason = _hasWheels ? "grouped_wheel_not_found" : "wheels_not_downloaded";
    auto parameters = source;
    parameters["error_type"] = reason;
    Send("liveops_sdk:wheel:show_error", parameters);
    throw core::InvalidOperation(reason);
  }
  // Must come before the Showing is created: otherwise its destructor would clear the display of
  // the other wheel when this throws.
  if (_visibleGroup) throw core::InvalidOperation("another wheel shows");
  const Showing showing(*this, *found);
  if (!_visibleGroup->FreeWheel && !_visibleGroup->PremiumWheel) throw core::InvalidOperation("null_wheel");
  if (_visibleGroup->FreeWheel) {
    // The free wheel comes first. If the controller returns false, the premium wheel is not shown;
    // a group without a free wheel starts with the premium one.
    const bool goesOn = co_await Show(_visibleGroup->FreeWheel);
    if (!goesOn) co_return;
  }
  // The group is read again, because a spin has replaced it.
  if (_visibleGroup->PremiumWheel) co_await Show(_visibleGroup->PremiumWheel);
}

// The pointer is taken by value, since the group it comes from may be replaced during the wait.
core::Task<bool> WheelModule::Show(std::shared_ptr<WheelMetadata> wheel) {
  const auto self = shared_from_this();
  // Set before the first report, so that Send can add the facts of this wheel.
  _visibleWheel = wheel;
  Send("liveops_sdk:wheel:show_attempted");
  const ReportedTime time;
  try {
    const bool goesOn = co_await _controller->ShowWheel(wheel);
    if (goesOn) Send("liveops_sdk:wheel:dismissed", {{"impression_time", time.ToText()}});
    co_return goesOn;
  } catch (const core::Cancelled&) {
    // A cancellation is passed on without being reported as a show_error.
    throw;
  } catch (const core::Error& error) {
    Send("liveops_sdk:wheel:show_error",
         {{"error_message", error.what()}, {"impression_time", time.ToText()}});
    throw;
  }
}

// Returns the oldest ticket without removing it. The order of the checks matters: the list must be
// known to have a ticket before its first entry is read.
std::string WheelModule::TicketFor(const std::string& wheelId) const {
  using enum WheelSpinErrorType;
  if (!_visibleWheel || _visibleWheel->Id != wheelId)
    throw WheelSpinError(NoVisibleWheel, "wheel_not_visible");
  if (!_visibleWheel->HasTicketAvailable()) throw WheelSpinError(NoTicketAvailable, "no_tickets");
  if (_visibleWheel->Tickets[0].empty()) throw WheelSpinError(InvalidTicket, "invalid_ticket");
  return _visibleWheel->Tickets[0];
}

core::Task<WheelSpinData> WheelModule::Spin(std::string wheelId) {
  const auto self = shared_from_this();
  const std::string trace = NewTraceId();
  Send("liveops_sdk:wheel:spin_requested", {{"wheel_id", wheelId}, {"liveops_trace_id", trace}});
  std::optional<WheelSpinError> failure;
  try {
    const std::string ticket = TicketFor(wheelId);
    // The display may end during the wait, which clears the members; the wheel and the group's id
    // are therefore kept here.
    const auto wheel = _visibleWheel;
    const std::string group = _visibleGroup->Group->Id;
    WheelSpinData spin = co_await _controller->RequestMetagameToSpin(group, wheelId, ticket, trace);
    // The ticket is spent only after a successful spin, so a failed one leaves it for another try.
    // It is searched for again because GetWheels may have replaced the list meanwhile. From "a",
    // "b" a spin uses "a" and leaves "b".
    if (const auto spent = std::ranges::find(wheel->Tickets, ticket); spent != wheel->Tickets.end())
      wheel->Tickets.erase(spent);
    if (spin.GroupedWheel) Replace(spin.GroupedWheel);
    Send("liveops_sdk:wheel:spin_success",
         {{"updated_wheel_metadata", spin.GroupedWheel ? "True" : "False"}});
    co_return spin;
  } catch (const WheelSpinError& error) {
    failure.emplace(error);
  } catch (const core::Cancelled&) {
    throw;
  } catch (const std::exception& error) {
    // Other exceptions become a WheelSpinError too, so apart from cancellations callers have one
    // type to handle, and both kinds share the report below.
    failure.emplace(WheelSpinErrorType::Other, error.what());
  }
  Send("liveops_sdk:wheel:spin_error", {{"wheel_id", wheelId},
                                        {"error_type", std::string(TypeName(*failure))},
                                        {"error_message", failure->what()},
                                        {"liveops_trace_id", trace}});
  throw *failure;
}

void WheelModule::Replace(const std::shared_ptr<GroupedWheelMetadata>& group) {
  // If the display ended during the spin, the group stays null, so nothing counts as visible by
  // mistake. The lists are updated either way, for the next display.
  if (_visibleGroup) _visibleGroup = group;
  for (Wheels* wheels : {&_passive, &_triggered})
    for (auto& known : *wheels)
      if (known->Group->Id == group->Group->Id) known = group;
}

core::Task<> WheelModule::PurchasePremiumTicket(std::string wheelId, core::CancelToken token) {
  const auto self = shared_from_this();
  const std::string trace = NewTraceId();
  Send("liveops_sdk:wheel:purchase_ticket_requested", {{"wheel_id", wheelId}, {"liveops_trace_id", trace}});
  try {
    // Kept across the purchase, so the ticket goes to the wheel it was bought for even if the
    // display ends meanwhile.
    const auto wheel = _visibleWheel;
    if (!wheel || wheel->Id != wheelId)
      throw WheelPurchaseError(WheelPurchaseErrorType::NoVisibleWheel, "wheel-not-visible");
    if (!wheel->Monetization)
      throw WheelPurchaseError(WheelPurchaseErrorType::UndefinedError, "the wheel has no price");
    // The ticket's id is made here and handed to the controller with the purchase. It joins the
    // wheel only once that call has returned, so a purchase that throws adds no ticket.
    const std::string ticket = foundation::UniqueId::Generate().ToString();
    co_await _controller->BuyPremiumTicket(wheel->Monetization->Sku, wheelId, ticket, trace, token);
    Send("liveops_sdk:wheel:purchase_ticket_success", {{"liveops_trace_id", trace}});
    wheel->Tickets.push_back(ticket);
  } catch (const WheelPurchaseError& error) {
    Send("liveops_sdk:wheel:purchase_ticket_error", {{"wheel_id", wheelId},
                                                     {"error_type", std::string(TypeName(error))},
                                                     {"error_message", error.what()},
                                                     {"liveops_trace_id", trace}});
    throw;
  }
}

}  // namespace liveops

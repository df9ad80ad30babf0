/*
 * Drives a support SDK through a small set of states and turns its steps into log lines and events
 * for the game. Initialize makes the SDK and starts it; the SDK's answer arrives in Succeed, which
 * connects its events and builds the form panels, or in Fail. Steps holds the texts and event
 * names, and Report writes them out together with the current status. Try wraps SetMetadata and
 * ShowHelpCenter, so that a call in the wrong state or a standard exception ends in a report.
 * Dispose drops the SDK and permits a new Initialize.
 */
#include "ui/support/zendesk_support_provider.h"

#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "engine/ui/rect_transform.h"
#include "foundation/modules/module_data.h"

FIELDS(support::CustomerSupportConfiguration, {"appId", &R::appId}, {"clientId", &R::clientId},
       {"subdomain", &R::subdomain}, {"hostSuffix", &R::hostSuffix},
       {"userCanResetAnonymousIdentity", &R::userCanResetAnonymousIdentity})

namespace support {

using enum InitialisationStatus;

std::optional<CustomerSupportConfiguration> CustomerSupportConfiguration::Load() {
  const json::Value data = foundation::LoadModuleData("CustomerSupportConfiguration");
  // Without a JSON object there is no configuration, which the caller must handle as a case of its
  // own.
  if (!data.IsObject()) return std::nullopt;
  return json::Read<CustomerSupportConfiguration>(data, json::Strict, "CustomerSupportConfiguration");
}

// A step to log and report. `event` is the event's name without the prefix "Qel_CUSTOMER_SUPPORT_".
struct ZendeskSupportProvider::Step {
  std::string_view text, event;
  // isError picks the log level; isTicket adds the selected form's id to the event's parameters.
  bool isError = false, isTicket = false;
};

// The steps are static objects because On, OnError and OnWindow take them as reference template
// arguments, which need static storage. Try also tells them apart by address.
struct ZendeskSupportProvider::Steps {
  static constexpr Step InitRequest{"Request to initialize the Zendesk SDK", "INITIALIZE_REQUEST"};
  static constexpr Step InitSuccess{"Zendesk SDK initialize succeeded", "INITIALIZE_SUCCESS"};
  static constexpr Step InitFailed{"Zendesk SDK initialize failed", "INITIALIZE_FAILED", true};
  static constexpr Step EndRequest{"Request to terminate the Zendesk SDK", "TERMINATE_REQUEST"};
  static constexpr Step EndSuccess{"Zendesk SDK terminate succeeded", "TERMINATE_SUCCESS"};
  static constexpr Step NotInitialized{"Zendesk provider hasn't been initialized yet. Status: {status}",
                                       "NOT_INITIALIZED", true};
  static constexpr Step AlreadyInitialized{"Zendesk provider has already been initialized. Status: {status}",
                                           "ALREADY_INITIALIZED", true};
  static constexpr Step HelpRequest{"Request to show help center window", "SHOW_HELP_CENTER_WINDOW_REQUEST"};
  static constexpr Step HelpOpened{"Help Center window was opened", "SHOW_HELP_CENTER_WINDOW_SUCCESS"};
  static constexpr Step HelpFailed{"Help Center window open failed", "SHOW_HELP_CENTER_WINDOW_FAILED"};
  static constexpr Step HelpClosed{"Help center window was closed", "HIDE_HELP_CENTER_WINDOW_SUCCESS"};
  static constexpr Step SupportOpened{"Support window was opened", "SHOW_SUPPORT_WINDOW_SUCCESS"};
  static constexpr Step SupportClosed{"Support window was closed", "HIDE_SUPPORT_WINDOW_SUCCESS"};
  static constexpr Step TicketRequest{"Request to submit ticket", "SUBMIT_TICKET_REQUEST", false, true};
  static constexpr Step TicketSuccess{"Ticket was submitted", "SUBMIT_TICKET_SUCCESS", false, true};
  static constexpr Step TicketFailed{"Ticket submission failed", "SUBMIT_TICKET_FAILED", false, true};
  static constexpr Step MetadataRequest{"Set metadata request", "SET_METADATA_REQUEST"};
  static constexpr Step MetadataSuccess{"Set metadata was successful", "SET_METADATA_SUCCESS"};
  static constexpr Step MetadataFailed{"Set metadata failed", "SET_METADATA_FAILED"};
};

ZendeskSupportProvider::ZendeskSupportProvider(CustomerSupportConfiguration configuration, MakeSdk makeSdk,
                                               SendEvent sendEvent)
    : _configuration(std::move(configuration)),
      _makeSdk(std::move(makeSdk)),
      _sendEvent(std::move(sendEvent)) {}

// Fills {status} in the text with the status at the time of the call, so callers set _status
// before or after reporting on purpose. A null error leaves out the "error" parameter. The
// TicketRequest step, for example, is sent as "Qel_CUSTOMER_SUPPORT_SUBMIT_TICKET_REQUEST".
void ZendeskSupportProvider::Report(const Step& step, const std::string* error) const {
  const std::string text = "[CustomerSupport] " + std::string(step.text);
  const logging::Value status = core::Name(_status);
  const logging::Level level = step.isError ? logging::Level::Error : logging::Level::Information;
  if (logging::IsEnabled(level)) logging::Write(level, text, {&status, 1});
  Parameters parameters;
  if (step.isTicket) {
    // There is no model until Succeed has built it, and a form may not be selected yet. Both cases
    // give an empty "form" parameter.
    const SupportForm* form = _forms ? _forms->SelectedForm() : nullptr;
    parameters["form"] = form ? std::to_string(form->Id) : "";
  }
  parameters["subdomain"] = _configuration.Url();
  if (error) parameters["error"] = *error;
  if (_sendEvent) _sendEvent("Qel_CUSTOMER_SUPPORT_" + std::string(step.event), parameters);
}

void ZendeskSupportProvider::Initialize() {
  // Also refuses while a start is in progress or after one has failed; a new attempt needs Dispose
  // first.
  if (_status != NotInitialised) return Report(Steps::AlreadyInitialized);
  // Set before the SDK starts, because Succeed and Fail ignore calls in any other state and the
  // SDK may answer from inside Initialise, as SupportWindow does.
  _status = InProgress;
  Report(Steps::InitRequest);
  try {
    _sdk = _makeSdk();
    // Connected before Initialise for the same reason: an immediate answer would otherwise be
    // lost.
    _sdk->InitialiseSuccess.Add<&ZendeskSupportProvider::Succeed>(this);
    _sdk->InitialiseFailed.Add<&ZendeskSupportProvider::Fail>(this);
    _sdk->Initialise({_configuration.appId, _configuration.clientId, _configuration.Url()});
  } catch (const std::exception& error) {
    Fail(error.what());
  }
}

void ZendeskSupportProvider::Succeed() {
  using P = ZendeskSupportProvider;
  if (_status != InProgress) return;
  try {
    _sdk->HelpCenterWindowChanged.Add<&P::OnWindow<Steps::HelpOpened, Steps::HelpClosed>>(this);
    _sdk->SupportWindowChanged.Add<&P::OnWindow<Steps::SupportOpened, Steps::SupportClosed>>(this);
    _sdk->TicketSubmissionRequest.Add<&P::On<Steps::TicketRequest>>(this);
    _sdk->TicketSubmissionSuccess.Add<&P::On<Steps::TicketSuccess>>(this);
    _sdk->TicketSubmissionFailed.Add<&P::OnError<Steps::TicketFailed>>(this);
    core::Transform& panels = _sdk->TicketPanels();
    // If the configuration forbids a reset, _identity stays empty, and ShowHelpCenter tests for
    // that.
    if (_configuration.userCanResetAnonymousIdentity)
      _identity = &ZendeskIdentityResetView::Create(panels, *_sdk);
    _forms = std::make_unique<ZendeskFormSelectionModel>(*_sdk, ZendeskFormSelectionView::Create(panels));
    // Comes after everything that can throw here. Until then the status is InProgress, which Fail
    // needs in order to act.
    _status = Initialised;
  } catch (const std::exception& error) {
    return Fail(error.what());
  }
  Report(Steps::InitSuccess);
  // The status is already Initialised, so a handler may call ShowHelpCenter straight away.
  OnInitializedSuccess();
}

// Ignores a failure that comes after the start has been decided. The SDK object is kept until
// Dispose.
void ZendeskSupportProvider::Fail(const std::string& error) {
  if (_status != InProgress) return;
  _status = Failed;
  Report(Steps::InitFailed, &error);
  OnInitializedFailed();
}

// Reports the request, runs the work and reports success. Passing the same step as request and
// success leaves out the second report. If the provider isn't initialised, the work is skipped and
// both NotInitialized and the failed step are reported; if the work throws, its message goes out
// with the failed step.
template <class F>
void ZendeskSupportProvider::Try(const Step& request, const Step& success, const Step& failed, F&& work) {
  std::string problem = "Zendesk sdk not initialized";
  if (Initialized()) {
    try {
      Report(request);
      work();
      if (&success != &request) Report(success);
      return;
    } catch (const std::exception& error) {
      problem = error.what();
    }
  } else {
    Report(Steps::NotInitialized);
  }
  Report(failed, &problem);
}

void ZendeskSupportProvider::SetMetadata(const std::map<int64_t, std::string>& metadata) {
  Try(Steps::MetadataRequest, Steps::MetadataSuccess, Steps::MetadataFailed,
      [&] { _sdk->SetInvisibleCustomFields(metadata); });
}

void ZendeskSupportProvider::ShowHelpCenter(std::optional<int64_t> sectionId) {
  // Success isn't reported here, because the window itself reports that it has opened.
  Try(Steps::HelpRequest, Steps::HelpRequest, Steps::HelpFailed, [&] {
    // Done before the window opens, so the form isn't prefilled from an identity that the view
    // considers invalid.
    if (_identity && !_identity->HasValidNameAndEmail()) _identity->ResetIdentityData();
    _sdk->OpenHelpCenter(sectionId);
    _forms->SetFormOptions(LoadSupportForms());
    _forms->EnableForms();
    _forms->LockForm(false);
  });
}

// Does nothing if there is nothing to end, so the destructor can call it after an explicit
// Dispose.
void ZendeskSupportProvider::Dispose() {
  if (_status == NotInitialised) return;
  Report(Steps::EndRequest);
  _status = NotInitialised;
  // The model was built with a reference to the SDK and so has to go first.
  _forms = nullptr;
  _sdk = nullptr;
  // Subscribers are dropped too and must subscribe again before another Initialize.
  OnInitializedSuccess.Clear();
  OnInitializedFailed.Clear();
  Report(Steps::EndSuccess);
}

}  // namespace support

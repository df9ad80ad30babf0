/*
 * Opens the external help centre and sends along a fresh description of the player, the program
 * and the device. CustomerSupport hands the work to its ZendeskSupportProvider, which exists only
 * if there is a configuration, and passes the provider's events on as its own.
 * DefaultCustomerSupport keeps one shared instance for the program, built on first use.
 */
#include "ui/support/customer_support.h"

#include "engine/core/files.h"
#include "engine/core/text.h"
#include "engine/device/battery.h"
#include "engine/device/network.h"
#include "engine/render/device.h"
#include "foundation/device/build_info.h"
#include "foundation/device/current_device.h"
#include "foundation/device/english_names.h"
#include "foundation/modules/player_profile.h"
#include "ui/support/support_window.h"

namespace support {
namespace {

std::string BatteryLevel() {
  const device::Battery battery = device::ReadBattery();
  // The level is a fraction, so 0.5 gives 50%; a battery without a level gives n/a.
  return battery.hasLevel ? core::FormatNumber(battery.level * 100, "0") + "%" : "n/a";
}

std::string Network() {
  switch (device::ConnectedNetwork()) {
    case device::Network::None: return "None";
    case device::Network::Mobile: return "Mobile Network";
    case device::Network::WiFi: return "WiFi";
  }
  // Reached only by a value outside the cases. Without a default, compilers can point out an
  // enumerator that lacks one.
  return "n/a";
}

}  // namespace

CustomerSupport::CustomerSupport(std::optional<CustomerSupportConfiguration> configuration,
                                 ZendeskSupportProvider::MakeSdk makeSdk,
                                 ZendeskSupportProvider::SendEvent sendEvent) {
  // Leaves _provider null: the show methods and Close then do nothing, and Initialize throws.
  if (!configuration) return;
  _provider = std::make_unique<ZendeskSupportProvider>(*std::move(configuration), std::move(makeSdk),
                                                       std::move(sendEvent));
  _provider->OnInitializedSuccess.Add<&CustomerSupport::Succeed>(this);
  _provider->OnInitializedFailed.Add<&CustomerSupport::Fail>(this);
}

void CustomerSupport::Initialize() {
  if (!_provider) throw core::InvalidOperation("There is no CustomerSupportConfiguration");
  _provider->Initialize();
}

void CustomerSupport::ShowHelpCenter() {
  if (!_provider) return;
  // Collected anew at each opening, as battery and network change while the game runs.
  _provider->SetMetadata(GetMetadata());
  _provider->ShowHelpCenter();
}

void CustomerSupport::ShowHelpCenterSection(int64_t sectionId) {
  if (!_provider) return;
  _provider->SetMetadata(GetMetadata());
  _provider->ShowHelpCenter(sectionId);
}

std::map<int64_t, std::string> CustomerSupport::GetMetadata() {
  const device::Information& device = foundation::CurrentDevice();
  const auto& build = foundation::BuildInfo::Data();
  const render::Device* screen = render::Device::Current();
  // Missing sources still get an entry: no build data gives an empty product name, and no render
  // device gives 0 megabytes. An API level of 34 is written as 34.0.
  return {
      {12585062559377, foundation::PlayerProfile::PlayerId()},
      {12805574505489, build ? build->ProductName : ""},
      {12709236023569, foundation::BuildInfo::AppVersion()},
      {12709256359953, foundation::BuildInfo::BuildNumber()},
      {12709209229969, std::string(core::Name(device.platform))},
      {12709291207185, std::to_string(device.apiLevel) + ".0"},
      {12709374881169, foundation::EnglishCountryName(device.region) + " (" + device.region + ")"},
      {12805570941585, foundation::EnglishLanguageName(device.language)},
      {12709293568401, device.model},
      {12709314978833, std::to_string(device.memoryMegabytes)},
      {12709316592529, std::to_string(screen ? screen->GetCard().memoryMegabytes : 0)},
      {12709334803985, BatteryLevel()},
      {12805517558289, Network()},
      {12709377868433, std::string(ZendeskSupportProvider::SdkVersion)},
  };
}

CustomerSupport& DefaultCustomerSupport::Instance() {
  // Reset only empties _instance, so the next call builds a new one with the configuration and
  // SendEvent of that moment. The window is passed as a function and isn't made here.
  if (!_instance)
    _instance = std::make_unique<CustomerSupport>(
        CustomerSupportConfiguration::Load(), [] { return core::Make<SupportWindow>(); }, SendEvent);
  return *_instance;
}

void DefaultCustomerSupport::ShowHelpCenterSection(std::string_view sectionId) {
  const std::optional<int64_t> section = core::ParseNumber<int64_t>(sectionId);
  section ? Instance().ShowHelpCenterSection(*section) : Instance().ShowHelpCenter();
}

}  // namespace support

#include "engine/device/address_opener.h"

#include "engine/core/environment.h"
#include "engine/core/log.h"
#include "engine/device/program.h"
#include "engine/http/url.h"

namespace device {

namespace {

// Addresses come from other people's messages and documents. Requiring a scheme keeps the program from taking
// an address for an option, and excluding "file" keeps local files closed.
bool IsAddress(std::string_view address) {
  const std::string_view scheme = address.substr(0, address.find(':'));
  return scheme.size() < address.size() && !scheme.empty() &&
         std::isalpha(static_cast<unsigned char>(scheme[0])) &&
         std::ranges::all_of(
             scheme, [](unsigned char c) { return std::isalnum(c) || c == '+' || c == '-' || c == '.'; }) &&
         std::ranges::none_of(address, [](unsigned char c) { return c < ' '; }) &&
         !std::ranges::equal(scheme, std::string_view("file"),
                             [](unsigned char a, unsigned char b) { return std::tolower(a) == b; });
}

// Names under .localhost are services of the metagame's machine, but only this program knows that.
std::string ForOtherPrograms(const std::string& address) {
  auto url = http::Url::Parse(address);
  if (!url || !url->Host().ends_with(".localhost")) return address;
  url->SetHost(core::Environment::At("metagame").host);
  return url->ToString();
}

class AddressOpener final : public IAddressOpener {
 public:
  explicit AddressOpener(std::string program) : _program(std::move(program)) {}

  bool Open(const std::string& address) override {
    if (!IsAddress(address)) {
      logging::Warning("Refused to open {address}: it is no web address", {address});
      return false;
    }
    const std::string fault = StartProgram({_program, ForOtherPrograms(address)});
    if (fault.empty()) return true;
    logging::Warning("Nothing here opens {address}: {reason}", {address, fault});
    return false;
  }

 private:
  const std::string _program;
};

}  // namespace

std::shared_ptr<IAddressOpener> MakeAddressOpener(std::string program) {
  return std::make_shared<AddressOpener>(std::move(program));
}

}  // namespace device

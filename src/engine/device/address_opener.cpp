#include "engine/device/address_opener.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/core/log.h"

namespace device {

namespace {

// Addresses come from messages and documents of others. With a scheme in front the program can't take one for
// an option, and local files stay closed.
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

class AddressOpener final : public IAddressOpener {
 public:
  explicit AddressOpener(std::string program) : _program(std::move(program)) {}

  bool Open(const std::string& address) override {
    if (!IsAddress(address)) {
      logging::Warning("Refused to open {address}: it is no web address", {address});
      return false;
    }
    std::string given = address;
    char* arguments[] = {_program.data(), given.data(), nullptr};
    pid_t process = 0;
    if (const int error = posix_spawnp(&process, _program.c_str(), nullptr, nullptr, arguments, environ)) {
      logging::Warning("Nothing here opens {address}: {reason}",
                       {address, std::generic_category().message(error)});
      return false;
    }
    std::thread([process] { waitpid(process, nullptr, 0); }).detach();
    return true;
  }

 private:
  std::string _program;
};

}  // namespace

std::shared_ptr<IAddressOpener> MakeAddressOpener(std::string program) {
  return std::make_shared<AddressOpener>(std::move(program));
}

}  // namespace device

#pragma once

namespace core {

// The hosts and ports of everything that the client, the server, the tools and the tests talk to:
// content/environment.json, by name. An installation's own choices stand above it, in its data folder.
class Environment {
 public:
  struct Address {
    std::string host;
    uint16_t port = 0;
    bool secure = false;                                      // over TLS
    std::string Url(std::string_view scheme = "http") const;  // "http://127.0.0.1:9003", "https://..."
    friend bool operator==(const Address&, const Address&) = default;
  };

  // A service whose entry names no host is where the metagame is.
  static Address At(std::string_view name);
  // Whether it runs beside this program. Names under .localhost lead to the metagame's machine, too.
  static bool IsHere(std::string_view name);
  // core::Format: this installation's file has a service that nobody asks for, which is most likely misspelt.
  static void CheckNames();
  // For this installation, now and later: a service that took a free port tells the others so.
  static void Set(std::string_view name, const Address& address);
};

}  // namespace core

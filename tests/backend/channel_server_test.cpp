#include "backend/channel_server.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <openssl/ssl.h>
#include <sys/socket.h>

#include "backend/turns.h"
#include "engine/core/folders.h"
#include "engine/core/until.h"
#include "net/tarrow/certificate.h"

namespace backend {
namespace {

int ConnectFrom(const char* source, uint16_t port) {
  const int handle = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  sockaddr_in address{.sin_family = AF_INET};
  inet_pton(AF_INET, source, &address.sin_addr);
  EXPECT_EQ(bind(handle, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
  address.sin_port = htons(port);
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  EXPECT_EQ(connect(handle, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
  fcntl(handle, F_SETFL, O_NONBLOCK);
  return handle;
}

// Returns what a client sends first over TLS.
std::string Greeting() {
  SSL_CTX* const context = SSL_CTX_new(TLS_client_method());
  SSL* const client = SSL_new(context);
  BIO* const sent = BIO_new(BIO_s_mem());
  SSL_set_bio(client, BIO_new(BIO_s_mem()), sent);
  SSL_connect(client);
  char* bytes;
  const long size = BIO_get_mem_data(sent, &bytes);
  const std::string greeting(bytes, size);
  SSL_free(client);
  SSL_CTX_free(context);
  return greeting;
}

}  // namespace

// A handshake costs the server a millisecond, and whoever begins it next to nothing.
TEST(ChannelServerTls, ManyHandshakesFromOneAddressKeepNoOtherAddressWaiting) {
  const std::string certificate = core::Folders::Data() / "channel_server.crt",
                    key = core::Folders::Data() / "channel_server.key", greeting = Greeting();
  net::testing::WriteCertificate("IP:127.0.0.1", certificate, key);
  ChannelServer server(
      "127.0.0.1", 0, net::TlsContext::ForServer(certificate, key), std::make_shared<FairQueue>(),
      [](auto...) {}, [](auto...) {});

  const auto trusted = net::TlsContext::ForClient(certificate);
  constexpr std::ptrdiff_t crowd = 200;
  const auto isServedBeforeTheCrowd = [&] {
    std::vector<int> strangers(crowd);
    for (int& stranger : strangers) stranger = ConnectFrom("127.0.0.2", server.Port());
    net::FrameStream player(ConnectFrom("127.0.0.1", server.Port()), trusted, "127.0.0.1");
    for (const int stranger : strangers) send(stranger, greeting.data(), greeting.size(), MSG_NOSIGNAL);
    while (player.IsInHandshake()) player.Advance();
    const auto hasAnswer = [](int stranger) {
      char byte;
      return recv(stranger, &byte, 1, MSG_PEEK | MSG_DONTWAIT) == 1;
    };
    const auto answered = std::ranges::count_if(strangers, hasAnswer);
    for (const int stranger : strangers) close(stranger);
    return answered < crowd / 2;
  };
  // Repeated, as this machine may be busy. If addresses didn't take turns, the server would answer the whole
  // crowd first each time.
  EXPECT_TRUE(core::testing::Until(isServedBeforeTheCrowd));
}

}  // namespace backend

#include "net/tarrow/frame_stream.h"

#include <gtest/gtest.h>
#include <openssl/ssl.h>
#include <sys/socket.h>

#include "engine/core/folders.h"
#include "net/tarrow/certificate.h"

namespace net {

class FrameStreamTest : public ::testing::Test {
 protected:
  // Returns the frame as it arrives at the server.
  std::optional<Frame> Deliver(const Frame& frame, bool isSecure) const {
    int sockets[2];
    EXPECT_EQ(socketpair(AF_UNIX, SOCK_STREAM | SOCK_NONBLOCK, 0, sockets), 0);
    FrameStream client(sockets[0], isSecure ? TlsContext::ForClient(certificateFile) : nullptr, "127.0.0.1");
    FrameStream server(sockets[1], isSecure ? TlsContext::ForServer(certificateFile, keyFile) : nullptr);
    client.Send(frame);
    for (int i = 0; i < 1000; ++i) {
      client.Advance();
      server.Advance();
      if (auto received = server.Take()) return received;
    }
    return {};
  }

  void WriteCertificate(const char* address) const {
    testing::WriteCertificate(address, certificateFile, keyFile);
  }

  const std::string certificateFile = (core::Folders::Data() / "frame_stream.crt").string(),
                    keyFile = (core::Folders::Data() / "frame_stream.key").string();
};

TEST_F(FrameStreamTest, CarriesFramesOfAnySize) {
  WriteCertificate("IP:127.0.0.1");
  for (const bool isSecure : {false, true})
    for (const size_t size : {0, 10, 3'000'000}) {
      const auto received = Deliver({Frame::Kind::Request, 70000, "a.b.c", std::string(size, 'x')}, isSecure);
      ASSERT_TRUE(received) << size;
      EXPECT_EQ(received->id, 70000u);
      EXPECT_EQ(received->route, "a.b.c");
      EXPECT_EQ(received->body, std::string(size, 'x'));
    }
}

// Otherwise a single client that sends nothing but new keys would keep the server from all others.
TEST_F(FrameStreamTest, AServerTakesOnlyOneNewTlsKeyInEachAdvance) {
  WriteCertificate("IP:127.0.0.1");
  int sockets[2];
  ASSERT_EQ(socketpair(AF_UNIX, SOCK_STREAM | SOCK_NONBLOCK, 0, sockets), 0);
  FrameStream server(sockets[1], TlsContext::ForServer(certificateFile, keyFile));
  SSL_CTX* const context = SSL_CTX_new(TLS_client_method());
  SSL* const client = SSL_new(context);
  SSL_set_fd(client, sockets[0]);
  while (SSL_connect(client) != 1) server.Advance();

  constexpr int keys = 50;
  for (int i = 0; i < keys; ++i) {
    SSL_key_update(client, SSL_KEY_UPDATE_NOT_REQUESTED);
    EXPECT_EQ(SSL_do_handshake(client), 1);
  }
  EXPECT_EQ(SSL_write(client, "data", 4), 4);
  int turns = 0;
  for (; server.received.empty() && turns < 10 * keys; ++turns) server.Advance();
  EXPECT_EQ(server.received, "data");
  EXPECT_GE(turns, keys);
  SSL_free(client);
  SSL_CTX_free(context);
  close(sockets[0]);
}

TEST_F(FrameStreamTest, WritingToAClosedConnectionThrowsAndDoesntEndTheProgram) {
  WriteCertificate("IP:127.0.0.1");
  for (const bool isSecure : {false, true}) {
    int sockets[2];
    ASSERT_EQ(socketpair(AF_UNIX, SOCK_STREAM | SOCK_NONBLOCK, 0, sockets), 0);
    FrameStream client(sockets[0], isSecure ? TlsContext::ForClient(certificateFile) : nullptr, "127.0.0.1");
    close(sockets[1]);
    client.Send({Frame::Kind::Heartbeat});
    EXPECT_THROW(client.Advance(), core::InvalidOperation);
  }
}

TEST_F(FrameStreamTest, FreesTheMemoryOfWhatHasBeenRead) {
  int sockets[2];
  ASSERT_EQ(socketpair(AF_UNIX, SOCK_STREAM | SOCK_NONBLOCK, 0, sockets), 0);
  FrameStream client(sockets[0]), server(sockets[1]);
  client.Send({Frame::Kind::Request, 1, "a", std::string(250'000, 'x')});
  while (!server.Take()) {
    client.Advance();
    server.Advance();
  }
  server.Advance();
  EXPECT_LT(server.received.capacity(), 1000u);
}

TEST_F(FrameStreamTest, RefusesAnotherHostsCertificate) {
  WriteCertificate("IP:10.1.2.3");
  EXPECT_THROW(Deliver({Frame::Kind::Request}, true), core::InvalidOperation);
}

// Operators who have renewed a certificate read which of the two files the back end can't use.
TEST_F(FrameStreamTest, AServerNamesTheFileThatItCantRead) {
  WriteCertificate("IP:127.0.0.1");
  const std::string missing = core::Folders::Data() / "missing";
  for (const auto& [certificate, key] : {std::pair(missing, keyFile), std::pair(certificateFile, missing)})
    try {
      TlsContext::ForServer(certificate, key);
      ADD_FAILURE() << "it takes " << certificate << " and " << key;
    } catch (const core::InvalidOperation& error) {
      EXPECT_NE(std::string(error.what()).find(missing), std::string::npos) << error.what();
    }
}

TEST(FrameTest, BrokenBytesAreRefused) {
  std::string good;
  Frame{Frame::Kind::Push, 1, "r", "b"}.AppendTo(good);
  std::string part = good.substr(0, good.size() - 1);
  EXPECT_FALSE(Frame::Take(part));
  for (const std::string& bytes : {std::string("\xff\xff\xff\xff", 4), std::string(20, '\0'),
                                   std::string("\x07\0\0\0\x05\0\0\0\0\x01\0", 11),
                                   "\x07" + std::string(3, '\0') + "\x63" + std::string(6, '\0')}) {
    std::string broken = bytes;
    EXPECT_THROW(Frame::Take(broken), core::Format) << ::testing::PrintToString(bytes);
  }
}

TEST(FrameTest, PackedBodiesUnpackToTheOriginalWithinALimit) {
  const std::string text = "[" + std::string(100'000, '1') + "]";
  Frame frame{Frame::Kind::Response, 1, "", text};
  frame.Unpack();
  EXPECT_EQ(frame.body, text) << "it came plain";
  frame.Pack();
  const std::string packed = frame.body;
  EXPECT_LT(packed.size(), 1000u);
  frame.Unpack();
  EXPECT_EQ(frame.body, text);

  frame.body = packed;
  EXPECT_THROW(frame.Unpack(static_cast<uint32_t>(text.size()) - 1), core::Format);
  for (const size_t size : {size_t(1), packed.size() - 1}) {
    frame.body = packed.substr(0, size);
    EXPECT_THROW(frame.Unpack(), core::Format) << size;
  }
}

}  // namespace net

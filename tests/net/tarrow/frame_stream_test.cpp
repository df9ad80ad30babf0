#include "net/tarrow/frame_stream.h"

#include <gtest/gtest.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>
#include <sys/socket.h>

#include "engine/core/folders.h"

namespace net {

class FrameStreamTest : public ::testing::Test {
 protected:
  // Writes a self-signed certificate for this host, and its key.
  static void WriteCertificate(const char* address) {
    EVP_PKEY* key = EVP_EC_gen("P-256");
    X509* certificate = X509_new();
    X509_set_version(certificate, 2);
    ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
    X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
    X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
    X509_set_pubkey(certificate, key);
    X509_NAME* name = X509_get_subject_name(certificate);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const uint8_t*>("test"), -1, -1, 0);
    X509_set_issuer_name(certificate, name);
    X509_EXTENSION* host = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, address);
    X509_add_ext(certificate, host, -1);
    X509_sign(certificate, key, EVP_sha256());
    for (const auto& path : {kCertificate, kKey}) {
      FILE* file = fopen(path.c_str(), "w");
      path == kKey ? PEM_write_PrivateKey(file, key, nullptr, nullptr, 0, nullptr, nullptr)
                   : PEM_write_X509(file, certificate);
      fclose(file);
    }
    X509_EXTENSION_free(host);
    X509_free(certificate);
    EVP_PKEY_free(key);
  }

  // Returns the frame as it arrives at the server.
  static std::optional<Frame> Deliver(const Frame& frame, bool isSecure) {
    int sockets[2];
    EXPECT_EQ(socketpair(AF_UNIX, SOCK_STREAM | SOCK_NONBLOCK, 0, sockets), 0);
    FrameStream client(sockets[0], isSecure ? TlsContext::ForClient(kCertificate) : nullptr, "127.0.0.1");
    FrameStream server(sockets[1], isSecure ? TlsContext::ForServer(kCertificate, kKey) : nullptr);
    client.Send(frame);
    for (int i = 0; i < 1000; ++i) {
      client.Advance();
      server.Advance();
      if (auto received = server.Take()) return received;
    }
    return {};
  }

  static inline const std::string kCertificate = (core::Folders::Data() / "frame_stream.crt").string(),
                                  kKey = (core::Folders::Data() / "frame_stream.key").string();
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

TEST_F(FrameStreamTest, RefusesAnotherHostsCertificate) {
  WriteCertificate("IP:10.1.2.3");
  EXPECT_THROW(Deliver({Frame::Kind::Request}, true), core::InvalidOperation);
}

// Operators who have renewed a certificate read which of the two files the back end can't use.
TEST_F(FrameStreamTest, AServerNamesTheFileThatItCantRead) {
  WriteCertificate("IP:127.0.0.1");
  const std::string missing = core::Folders::Data() / "missing";
  for (const auto& [certificate, key] : {std::pair(missing, kKey), std::pair(kCertificate, missing)}) try {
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

TEST(FrameTest, PackedBodiesUnpackToWhatTheyWereAndNoFurther) {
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

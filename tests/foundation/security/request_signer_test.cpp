#include "foundation/security/request_signer.h"

#include <gtest/gtest.h>

#include "engine/core/error.h"

namespace foundation {

TEST(RequestSignerTest, NeedsAKey) {
  EXPECT_THROW(RequestSigner("", ""), core::Argument);
  EXPECT_THROW(RequestSigner("key", ""), core::Argument);
}

// These signatures are examples from the service's documentation.
TEST(RequestSignerTest, AgreesWithPublishedSignatures) {
  const RequestSigner signer("AKIAIOSFODNN7EXAMPLE", "wJalrXUtnFEMI/K7MDENG/bPxRfiCYEXAMPLEKEY");
  const std::string time = "20130524T000000Z", host = "examplebucket.s3.amazonaws.com";

  const std::string empty = RequestSigner::HashOf("");
  const RequestSigner::Request get{
      "GET",
      "/test.txt",
      {},
      {{"host", host}, {"range", "bytes=0-9"}, {"x-amz-content-sha256", empty}, {"x-amz-date", time}},
      empty};
  EXPECT_EQ(signer.Signature(get, time), "f0e8bdb87c964420e857bd35b5d6ed310bd44f0170aba48dd91039c6036bdb41");

  const RequestSigner::Request listing{
      "GET",
      "/",
      {{"max-keys", "2"}, {"prefix", "J"}},
      {{"host", host}, {"x-amz-content-sha256", empty}, {"x-amz-date", time}},
      empty};
  EXPECT_EQ(signer.Signature(listing, time),
            "34b48302e7b5fa45bde8084f4b7868a86f0a534bc59db6670ed5711ef69dc6f7");

  const auto query = signer.Presign({"GET", "/test.txt", {}, {{"host", host}}}, time, 86400);
  EXPECT_EQ(query.at("X-Amz-Signature"), "aeeed9bbccd4d02ee5c0109b86d86835f995330da4c265957d157751f604d404");
}

}  // namespace foundation

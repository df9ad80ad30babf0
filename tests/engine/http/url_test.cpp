#include "engine/http/url.h"

#include <gtest/gtest.h>

namespace http {

TEST(UrlTest, OnlyTheSchemesOwnPortIsLeftOut) {
  for (const auto& [text, expected] : {std::pair("https://a.example:443/x?y=1", "https://a.example/x?y=1"),
                                       std::pair("http://a.example:80/", "http://a.example/"),
                                       std::pair("http://a.example:443/", "http://a.example:443/"),
                                       std::pair("https://a.example:80/", "https://a.example:80/")}) {
    EXPECT_EQ(Url::Parse(text)->ToString(false), expected);
    EXPECT_EQ(Url::Parse(text)->ToString(), text);
  }
}

TEST(UrlTest, TheHostIsWhoGetsTheRequest) {
  for (const char* text :
       {"http://Evil.example", "http://wallet.example@evil.example/", "http://evil.example?@wallet.example",
        "http://evil.example#@wallet.example", "http://evil.example:80/wallet.example"})
    EXPECT_EQ(Url::Parse(text)->Host(), "evil.example") << text;
}

TEST(UrlTest, OnlyWholeHttpAddressesAreAccepted) {
  for (const char* text : {"", "wallet/balance", "file:///etc/hostname", "http://", "http://a b/",
                           "http://a.example:port/", "http://a.example/\n"})
    EXPECT_FALSE(Url::Parse(text)) << text;
}

}  // namespace http

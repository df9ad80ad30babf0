/*
 * Checks that the builder returns an error instead of a notification for texts or styles it
 * doesn't accept, by comparing each result's message with the expected one.
 */
#include "platform/notifications/notification.h"

#include <gtest/gtest.h>

namespace platform {
namespace {

// A trophy is four bytes in UTF-8 but two UTF-16 units. 25 of them make exactly the 50 allowed
// characters, so the limit counts UTF-16 units, and one more character goes over it.
std::string Trophies(size_t count) {
  std::string text;
  while (count-- > 0) text += "🏆";
  return text;
}

TEST(NotificationBuilderTest, RefusesWhatDevicesWouldNotShow) {
  const auto titled = [](std::string title, std::string text) {
    return NotificationBuilder::Create(std::move(title), std::move(text)).WithDateTimeTrigger({}).Build();
  };
  const auto pictured = [](const std::string& url, NotificationStyle style) {
    return NotificationBuilder::Create("Bag", "Open")
        .WithDateTimeTrigger({})
        .WithStyle(style)
        .WithImageURL(url, NotificationImageFallback::DoNotShow)
        .Build();
  };
  // An empty text stands for a successful build. The case with both an empty title and 151
  // characters shows that this length is checked before the title's emptiness.
  const std::pair<Result<std::shared_ptr<Notification>>, std::string> cases[] = {
      {titled(Trophies(25), std::string(150, 'x')), ""},
      {titled(Trophies(25) + "!", "x"), "Title exceeded the maximum size of 50 characters."},
      {titled("", std::string(151, 'x')), "Description exceeded the maximum size of 150 characters."},
      {titled("", "x"), "Title cannot be null or empty."},
      {titled("x", ""), "Description cannot be null or empty."},
      {NotificationBuilder::Create("x", "x").Build(), "Cannot create notification without a trigger"},
      {pictured("http://a/b.png", NotificationStyle::BigTextStyle),
       "Style must be BigPictureStyle when ImageURL is provided."},
      {pictured("http://a/b.png", NotificationStyle::BigPictureStyle), ""},
      {pictured("", NotificationStyle::BigTextStyle), ""}};
  for (const auto& [built, error] : cases)
    EXPECT_EQ(built.Exception() ? built.Exception()->what() : "", error);
}

}  // namespace
}  // namespace platform

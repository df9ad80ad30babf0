#pragma once

namespace metagame {

// A club's badge: the names of an icon's and a background's pictures. Answers write it as
// "badge-<icon>-<background>". Any other text gives an invalid badge, for which views draw the first icon and
// background.
struct ClubBadge {
  std::string badgeIconName, background;
  bool valid = false;

  ClubBadge() = default;
  explicit ClubBadge(std::string_view badge);
  ClubBadge(std::string badgeIconName, std::string background)
      : badgeIconName(std::move(badgeIconName)), background(std::move(background)), valid(true) {}

  std::string ToString() const { return "badge-" + badgeIconName + "-" + background; }
  friend bool operator==(const ClubBadge&, const ClubBadge&) = default;
};

}  // namespace metagame

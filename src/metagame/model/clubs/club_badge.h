#pragma once

namespace metagame {

// An icon before a coloured background, by the names of their pictures. Answers say it as
// "badge-<icon>-<background>"; a text that isn't one gives no valid badge, for which views draw the first ones.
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

#pragma once

namespace ui {

// A paragraph, a heading or a link of a web page.
struct PagePart {
  enum class Kind : uint8_t { Text, Heading, Link };
  Kind kind = Kind::Text;
  std::string text;
  std::string address;  // of a link
  bool operator==(const PagePart&) const = default;
};

// What a page says, without its looks and scripts. Pictures read as what they are called.
std::vector<PagePart> ReadWebPage(std::string_view html);

}  // namespace ui

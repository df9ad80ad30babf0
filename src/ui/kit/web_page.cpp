/*
 * Turns HTML into a flat list of texts, headings and links in one forward pass, without building a
 * tree. Reader holds the unread rest and one open part: characters are added to that part, while
 * links and tags outside the inline list close it. Text and attribute values are decoded by the
 * same function. The reader only views the caller's string, which must outlive the reading, but
 * the resulting parts own their text.
 */
#include "ui/kit/web_page.h"

#include "engine/core/text.h"
#include "engine/core/utf8.h"

namespace ui {
namespace {

using Kind = PagePart::Kind;
using core::EqualsIgnoringCase;

template <size_t N>
bool IsOneOf(std::string_view name, const std::string_view (&names)[N]) {
  return std::ranges::any_of(names, [&](std::string_view one) { return EqualsIgnoringCase(one, name); });
}

// Those that stand within a line. All others begin a new one.
constexpr std::string_view kInline[] = {"a",    "abbr",   "b",     "code", "em", "font",
                                        "i",    "img",    "label", "mark", "q",  "small",
                                        "span", "strong", "sub",   "sup",  "u"};
constexpr std::string_view kHeadings[] = {"h1", "h2", "h3", "h4", "h5", "h6"};
constexpr std::string_view kUnseen[] = {"script", "style", "title", "template", "noscript"};

// One of "&amp;", "&#8364;" and so on at the text's beginning, else its first character.
void TakeCharacter(std::string_view& text, std::string& to) {
  constexpr std::pair<std::string_view, std::string_view> kNames[] = {
      {"amp", "&"}, {"lt", "<"}, {"gt", ">"}, {"quot", "\""}, {"apos", "'"}, {"nbsp", " "}};
  // The semicolon must be among the first 12 characters, counting the ampersand. Otherwise the
  // ampersand is plain text.
  const size_t end = text.front() == '&' ? text.substr(0, 12).find(';') : text.npos;
  if (end != text.npos) {
    std::string_view name = text.substr(1, end - 1);
    const auto known = std::ranges::find(kNames, name, &std::pair<std::string_view, std::string_view>::first);
    std::optional<uint32_t> number;
    if (name.starts_with('#')) {
      name.remove_prefix(1);
      const bool isHex = name.starts_with('x') || name.starts_with('X');
      if (isHex) name.remove_prefix(1);
      uint32_t value = 0;
      const auto [last, error] =
          std::from_chars(name.data(), name.data() + name.size(), value, isHex ? 16 : 10);
      // The whole name must be digits: "&#x41;" gives 65, an "A", but "&#12z;" stays as written.
      if (error == std::errc() && last == name.data() + name.size()) number = value;
    }
    if (known != std::end(kNames) || number) {
      if (number)
        core::utf8::Append(to,
                           *number > 0 && *number < 0x110000 ? char32_t(*number) : core::utf8::kReplacement);
      else
        to += known->second;
      return text.remove_prefix(end + 1);
    }
  }
  // Takes one byte. A longer UTF-8 character is copied over several calls.
  to += text.front();
  text.remove_prefix(1);
}

std::string Decode(std::string_view text) {
  std::string decoded;
  while (!text.empty()) TakeCharacter(text, decoded);
  return decoded;
}

// Names are views into the page, but values are decoded and so need strings of their own.
struct Tag {
  std::string_view name;
  bool isEnd = false;
  std::vector<std::pair<std::string_view, std::string>> attributes;

  // The first of several equal attributes wins. A missing one reads like an empty one.
  std::string Get(std::string_view attribute) const {
    for (const auto& [name, value] : attributes)
      if (EqualsIgnoringCase(name, attribute)) return value;
    return {};
  }
};

class Reader {
 public:
  explicit Reader(std::string_view html) : _rest(html) {}

  std::vector<PagePart> Read() {
    while (!_rest.empty()) {
      // Other uses of "<" are text, as in "a < b". The cast is needed because isalpha is undefined
      // for negative values.
      const bool isTag =
          _rest.size() > 1 && _rest[0] == '<' &&
          (std::isalpha(uint8_t(_rest[1])) || _rest[1] == '/' || _rest[1] == '!' || _rest[1] == '?');
      if (!isTag)
        TakeText();
      else if (_rest.starts_with("<!--"))
        SkipPast("-->");
      else
        Follow(TakeTag());
    }
    // No tag need follow the last part, so it is closed here.
    EndPart();
    return std::move(_parts);
  }

 private:
  static bool IsSpace(char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }

  void TakeText() {
    if (IsSpace(_rest.front())) {
      // Whitespace shrinks to one space, and to none at the start of a part.
      if (!_part.text.empty() && !IsSpace(_part.text.back())) _part.text += ' ';
      _rest.remove_prefix(1);
    } else {
      TakeCharacter(_rest, _part.text);
    }
  }

  void SkipPast(std::string_view end) {
    const size_t found = _rest.find(end);
    // Without the end mark, the rest of the page is dropped, so the loops that call this still
    // finish.
    _rest.remove_prefix(found == _rest.npos ? _rest.size() : found + end.size());
  }

  std::string_view TakeWhile(auto&& holds) {
    const size_t length = size_t(std::ranges::find_if_not(_rest, holds) - _rest.begin());
    const std::string_view taken = _rest.substr(0, length);
    _rest.remove_prefix(length);
    return taken;
  }

  Tag TakeTag() {
    const auto isName = [](char c) { return !IsSpace(c) && c != '>' && c != '=' && c != '/'; };
    Tag tag;
    _rest.remove_prefix(1);
    tag.isEnd = _rest.starts_with('/');
    if (tag.isEnd) _rest.remove_prefix(1);
    tag.name = TakeWhile(isName);
    // Each turn uses up at least one character: a name or, where that is missing, the "=". So
    // broken tags cannot stall the loop.
    while (true) {
      TakeWhile([](char c) { return IsSpace(c) || c == '/'; });
      if (_rest.empty() || _rest.front() == '>') break;
      const std::string_view name = TakeWhile(isName);
      TakeWhile(IsSpace);
      // Attributes without a value, such as "disabled", are not recorded.
      if (!_rest.starts_with('=')) continue;
      _rest.remove_prefix(1);
      TakeWhile(IsSpace);
      const char quote = _rest.empty() ? 0 : _rest.front();
      std::string_view value;
      if (quote == '"' || quote == '\'') {
        _rest.remove_prefix(1);
        // A quoted value may contain ">" without ending the tag.
        value = TakeWhile([quote](char c) { return c != quote; });
        if (!_rest.empty()) _rest.remove_prefix(1);
      } else {
        value = TakeWhile([](char c) { return !IsSpace(c) && c != '>'; });
      }
      tag.attributes.emplace_back(name, Decode(value));
    }
    if (!_rest.empty()) _rest.remove_prefix(1);
    return tag;
  }

  void Follow(const Tag& tag) {
    if (!tag.isEnd && IsOneOf(tag.name, kUnseen)) return SkipUnseen(tag.name);
    const bool isLink = EqualsIgnoringCase(tag.name, "a");
    // Links are inline, yet their text must become a part of its own: `See <a href="x">this</a>
    // now` gives the text "See", the link "this" and the text "now".
    if (isLink || !IsOneOf(tag.name, kInline)) EndPart();
    if (isLink) {
      const std::string address = tag.isEnd ? "" : tag.Get("href");
      _part.address = address.starts_with('#') ? "" : address;  // a place on the same page
    } else if (IsOneOf(tag.name, kHeadings)) {
      _isHeading = !tag.isEnd;
    } else if (EqualsIgnoringCase(tag.name, "img")) {
      _part.text += tag.Get("alt");
    }
  }

  void SkipUnseen(std::string_view name) {
    while (!_rest.empty()) {
      // Other end tags inside, such as one in a script's string, are passed over and the search
      // goes on.
      SkipPast("</");
      if (EqualsIgnoringCase(_rest.substr(0, name.size()), name)) return SkipPast(">");
    }
  }

  void EndPart() {
    const std::string address = _part.address;
    _part.text = std::string(core::Trim(_part.text));
    // A link within a heading counts as a link.
    _part.kind = !address.empty() ? Kind::Link : _isHeading ? Kind::Heading : Kind::Text;
    if (!_part.text.empty()) _parts.push_back(std::move(_part));
    // Blocks inside a link all keep its address: `<a href="x"><p>one</p><p>two</p></a>` gives two
    // links to x.
    _part = {.address = address};  // until the link's own end
  }

  std::string_view _rest;
  PagePart _part;
  bool _isHeading = false;
  std::vector<PagePart> _parts;
};

}  // namespace

std::vector<PagePart> ReadWebPage(std::string_view html) { return Reader(html).Read(); }

}  // namespace ui

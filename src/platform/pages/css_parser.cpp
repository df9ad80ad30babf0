#include "platform/pages/css_parser.h"

#include "engine/core/text.h"
#include "engine/core/utf8.h"
#include "platform/pages/css_values.h"
#include "platform/pages/html_utils.h"

namespace platform {

namespace {

constexpr std::string_view kCssSides[] = {"top", "right", "bottom", "left"};

bool IsAmong(std::string_view word, std::initializer_list<std::string_view> words) {
  return std::ranges::find(words, word) != words.end();
}

std::vector<std::string_view> CssWordsOf(std::string_view text) {
  std::vector<std::string_view> words;
  for (size_t start = text.find_first_not_of(kHtmlSpaces); start != text.npos;) {
    const size_t end = std::min(text.find_first_of(kHtmlSpaces, start), text.size());
    words.push_back(text.substr(start, end - start));
    start = text.find_first_not_of(kHtmlSpaces, end);
  }
  return words;
}

std::string_view TrimCss(std::string_view text, std::string_view edges) {
  const size_t start = text.find_first_not_of(edges);
  return start == text.npos ? "" : text.substr(start, text.find_last_not_of(edges) - start + 1);
}

// Shorthands

bool IsBorderWidth(std::string_view word) {
  const CssLength length(word);
  return (length.Unit != CssUnit::None && !length.HasError && length.Number >= 0) ||
         IsAmong(word, {"thin", "medium", "thick"});
}

bool IsBorderStyle(std::string_view word) {
  return IsAmong(
      word, {"none", "solid", "hidden", "dotted", "dashed", "double", "groove", "ridge", "inset", "outset"});
}

bool IsFontSize(std::string_view word) {
  const CssLength length(word);
  return (length.Unit != CssUnit::None && !length.HasError) ||
         (length.IsPercentage && CssValueParser::IsValidLength(word)) ||
         IsAmong(word, {"xx-small", "x-small", "small", "medium", "large", "x-large", "xx-large", "larger",
                        "smaller"});
}

// "border-width" is "border-top-width" for the top, "margin" is "margin-top".
std::string OfSide(std::string_view name, std::string_view side) {
  const size_t dash = std::min(name.find('-'), name.size());
  return std::string(name.substr(0, dash)) + "-" + std::string(side) + std::string(name.substr(dash));
}

// One value is for all sides, two are for top and sides, three for top, sides and bottom.
void ParseSides(std::string_view name, std::string_view value, CssBlock::PropertyMap& properties) {
  const auto values = CssWordsOf(value);
  if (values.empty() || values.size() > std::size(kCssSides)) return;
  constexpr size_t kInPlaceOf[] = {0, 0, 0, 1};
  for (size_t side = 0; side < std::size(kCssSides); ++side) {
    const size_t own = side < values.size() ? side : kInPlaceOf[side] < values.size() ? kInPlaceOf[side] : 0;
    properties.insert_or_assign(OfSide(name, kCssSides[side]), std::string(values[own]));
  }
}

void ParseBorder(std::string_view side, std::string_view value, CssBlock::PropertyMap& properties) {
  constexpr std::pair<std::string_view, bool (*)(std::string_view)> kParts[] = {
      {"border-width", IsBorderWidth},
      {"border-style", IsBorderStyle},
      {"border-color", [](std::string_view word) { return CssValueParser::TryGetColor(word).has_value(); }}};
  const auto words = CssWordsOf(value);
  for (const auto& [name, isPart] : kParts) {
    const auto word = std::ranges::find_if(words, isPart);
    if (word == words.end()) continue;
    if (side.empty())
      ParseSides(name, *word, properties);
    else
      properties.insert_or_assign(OfSide(name, side), std::string(*word));
  }
}

// "italic bold 12px/30px georgia, serif"
void ParseFont(std::string_view value, CssBlock::PropertyMap& properties) {
  const auto words = CssWordsOf(value);
  const auto size = std::ranges::find_if(words, [](std::string_view word) {
    const size_t slash = word.find('/');
    const std::string_view line = slash == word.npos ? "normal" : word.substr(slash + 1);
    return IsFontSize(word.substr(0, slash)) && (line == "normal" || IsFontSize(line));
  });
  if (size == words.end()) return;
  if (std::find(words.begin(), size, "normal") != size)
    for (const char* name : {"font-style", "font-variant", "font-weight"})
      properties.insert_or_assign(name, "normal");
  for (auto word = words.begin(); word != size; ++word) {
    if (IsAmong(*word, {"italic", "oblique"})) properties.insert_or_assign("font-style", std::string(*word));
    if (*word == "small-caps") properties.insert_or_assign("font-variant", std::string(*word));
    if (IsAmong(*word, {"bold", "bolder", "lighter"}) || core::ParseNumber<int32_t>(*word))
      properties.insert_or_assign("font-weight", std::string(*word));
  }
  const size_t slash = std::min(size->find('/'), size->size());
  properties.insert_or_assign("font-size", std::string(size->substr(0, slash)));
  if (slash < size->size()) properties.insert_or_assign("line-height", std::string(size->substr(slash + 1)));
  const std::string family =
      CssParser::ParseFontFamily(value.substr(size->data() + size->size() - value.data()));
  if (!family.empty()) properties.insert_or_assign("font-family", family);
}

// Up to four shadows, one for each side. Each needs two distances and a colour.
void ParseTextShadow(std::string_view value, CssBlock::PropertyMap& properties) {
  const auto shadows = core::Split(value, ',');
  for (size_t side = 0; side < std::min(shadows.size(), std::size(kCssSides)); ++side) {
    const auto words = CssWordsOf(shadows[side]);
    if (words.size() < 3) continue;
    const std::string name = "text-shadow-" + std::string(kCssSides[side]);
    properties.insert_or_assign(name + "-x", std::string(words[0]));
    properties.insert_or_assign(name + "-y", std::string(words[1]));
    properties.insert_or_assign(name + "-color", std::string(words[2]));
  }
}

// "url('img/bg.png')" is img/bg.png.
std::string_view ParseImage(std::string_view value) {
  const size_t start = core::FindIgnoringCase(value, "url(");
  const size_t end = start == value.npos ? value.npos : value.find(')', start);
  if (end == value.npos) return value;
  return TrimCss(value.substr(start + 4, end - start - 4), "\"' \t\r\n\f\v");
}

void AddProperty(const std::string& name, std::string_view value, CssBlock::PropertyMap& properties) {
  if (IsAmong(name, {"width", "height"})) {
    if (value != "auto" && !CssValueParser::IsValidLength(value)) return;
  } else if (name == "color") {
    if (value != "inherit" && !CssValueParser::TryGetColor(value)) return;
  } else if (IsAmong(name, {"margin", "padding", "border-style", "border-width", "border-color"})) {
    return ParseSides(name, value, properties);
  } else if (name == "border") {
    return ParseBorder("", value, properties);
  } else if (IsAmong(name, {"border-top", "border-right", "border-bottom", "border-left"})) {
    return ParseBorder(name.substr(name.find('-') + 1), value, properties);
  } else if (name == "font") {
    return ParseFont(value, properties);
  } else if (name == "text-shadow") {
    return ParseTextShadow(value, properties);
  } else if (IsAmong(name, {"background-image", "background-image-portrait", "background-image-landscape",
                            "content"})) {
    value = ParseImage(value);
  } else if (name == "font-family") {
    const std::string family = CssParser::ParseFontFamily(value);
    if (!family.empty()) properties.insert_or_assign(name, family);
    return;
  }
  properties.insert_or_assign(name, std::string(value));
}

// Rules

std::string WithoutComments(std::string_view text) {
  std::string rest;
  while (true) {
    const size_t start = text.find("/*");
    rest += text.substr(0, start);
    const size_t end = start == text.npos ? text.npos : text.find("*/", start + 2);
    if (end == text.npos) return rest;
    text.remove_prefix(end + 2);
  }
}

// "div.menu > ul li.item" matches any li.item inside a ul whose parent is a div.menu.
std::optional<CssBlock> ParseSelector(std::string_view text) {
  CssBlock block;
  std::string selector = core::utf8::ToLower(text);
  if (const size_t colon = selector.find(':'); colon != selector.npos) {
    const std::string_view state = core::Trim(std::string_view(selector).substr(colon + 1));
    if (!IsAmong(state, {"", "link", "hover"})) return std::nullopt;
    block.Hover = state == "hover";
    selector.resize(colon);
  }
  bool isDirect = false;
  const std::string parted = core::Replace(selector, ">", " > ");
  const auto parts = CssWordsOf(parted);
  for (auto part = parts.rbegin(); part != parts.rend(); ++part) {
    if (*part == ">")
      isDirect = true;
    else if (block.Class.empty())
      block.Class = *part, isDirect = false;
    else
      block.Selectors.push_back({std::string(*part), std::exchange(isDirect, false)});
  }
  return block.Class.empty() ? std::nullopt : std::optional(std::move(block));
}

void ParseRules(CssData& data, std::string_view text) {
  size_t start = 0, open = text.npos;
  for (size_t at = text.find_first_of("{}"); at != text.npos; at = text.find_first_of("{}", at + 1)) {
    if (text[at] == '{') {
      if (open != text.npos) start = open + 1;  // the previous brace began no rule
      open = at;
      continue;
    }
    if (open != text.npos) {
      const CssBlock::PropertyMap properties =
          CssParser::ParseDeclarations(text.substr(open + 1, at - open - 1));
      for (const std::string_view selector : core::Split(text.substr(start, open - start), ',')) {
        auto block = ParseSelector(TrimCss(selector, "\r\n\t -!<>"));
        if (!block) continue;
        block->Properties = properties;
        data.AddCssBlock(std::move(*block));
      }
    }
    start = at + 1;
    open = text.npos;
  }
}

// Returns the end of the first block at or after `start`, behind its last brace.
size_t EndOfBlock(std::string_view text, size_t start) {
  int depth = 0;
  for (size_t at = text.find_first_of("{}", start); at != text.npos; at = text.find_first_of("{}", at + 1)) {
    depth += text[at] == '{' ? 1 : -1;
    if (depth <= 0) return at + 1;
  }
  return text.size();
}

bool IsForMedia(std::string_view names, std::string_view media) {
  names = core::Trim(names);
  if (names == "(orientation: landscape)") names = "landscape";
  if (names == "(orientation: portrait)") names = "portrait";
  const auto all = CssWordsOf(names);
  return media == "all" ? !all.empty() : std::ranges::find(all, media) != all.end();
}

}  // namespace

void CssParser::ParseStyleSheet(CssData& data, std::string_view styleSheet, std::string_view media) {
  constexpr std::string_view kMedia = "@media";
  const std::string sheet = WithoutComments(styleSheet);
  std::string_view rest = sheet;
  std::string plain;
  std::vector<std::string_view> ofMedia;  // rules for this medium, which override the others
  while (true) {
    const size_t start = core::FindIgnoringCase(rest, kMedia);
    plain += rest.substr(0, start);
    if (start == rest.npos) break;
    const size_t end = EndOfBlock(rest, start);
    const std::string_view block = rest.substr(start + kMedia.size(), end - start - kMedia.size());
    rest.remove_prefix(end);
    const size_t open = block.find('{');
    if (open != block.npos && IsForMedia(block.substr(0, open), media))
      ofMedia.push_back(block.substr(open + 1));
  }
  ParseRules(data, plain);
  for (const std::string_view rules : ofMedia) ParseRules(data, rules);
}

CssBlock::PropertyMap CssParser::ParseDeclarations(std::string_view text) {
  CssBlock::PropertyMap properties;
  while (!text.empty()) {
    size_t end = std::min(text.find_first_of(";}"), text.size());
    if (text.substr(0, end).find("data:image") != text.npos)  // it contains a semicolon itself
      end = std::min(text.find_first_of(";}", end + 1), text.size());
    const std::string_view declaration = text.substr(0, end);
    text.remove_prefix(std::min(end + 1, text.size()));
    const size_t colon = declaration.find(':');
    if (colon == declaration.npos) continue;
    const std::string_view written = core::Trim(declaration.substr(colon + 1));
    const bool isAddress = core::EqualsIgnoringCase(written.substr(0, 3), "url");
    const std::string value =
        core::Replace(isAddress ? std::string(written) : core::utf8::ToLower(written), "!important", "");
    if (!core::IsBlank(value))
      AddProperty(core::utf8::ToLower(core::Trim(declaration.substr(0, colon))), core::Trim(value),
                  properties);
  }
  return properties;
}

std::string CssParser::ParseFontFamily(std::string_view value) {
  value = TrimCss(value, ",\"' \t\r\n\f\v");
  return std::string(TrimCss(value.substr(0, value.find(',')), "\"' \t\r\n\f\v"));
}

}  // namespace platform

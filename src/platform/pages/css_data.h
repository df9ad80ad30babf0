#pragma once

#include "engine/core/ordered_map.h"

namespace platform {

// A part of a selector that an element further out must match.
struct CssBlockSelectorItem {
  std::string Class;
  bool DirectParent = false;  // must be the parent of what the part to its right matches
  bool operator==(const CssBlockSelectorItem&) const = default;
};

// A rule of a style sheet.
struct CssBlock {
  using PropertyMap = core::OrderedMap<std::string, std::string>;

  std::string Class;  // the selector's last part: "p", ".title", "#price", "div.box" or "*"
  PropertyMap Properties;
  std::vector<CssBlockSelectorItem> Selectors;  // the parts before it, from the last to the first
  bool Hover = false;                           // only while a finger is over the element
};

// The rules of style sheets, by their Class.
class CssData {
 public:
  static const CssData& Default();  // how elements look by default
  static CssData Parse(std::string_view styleSheet);

  // Rules without Selectors come first. Rules with the same selector are merged.
  const std::vector<CssBlock>& GetCssBlock(std::string_view className) const;
  void AddCssBlock(CssBlock block);
  void Combine(const CssData& other);  // as if its sheet followed this one

  using BlockMap = std::map<std::string, std::vector<CssBlock>, std::less<>>;
  const BlockMap& Blocks() const { return _blocks; }

 private:
  BlockMap _blocks;
};

}  // namespace platform

#pragma once

#include "engine/core/ordered_map.h"
#include "platform/pages/css_box_properties.h"

namespace platform {

// An element's tag, as in the mark-up.
struct HtmlTag {
  std::string Name;                                       // in lower case
  core::OrderedMap<std::string, std::string> Attributes;  // by their names in lower case
  bool IsSingle = false;                                  // it has no content

  // The name may be in any case.
  bool HasAttribute(std::string_view name) const;
  std::string TryGetAttribute(std::string_view name, std::string_view defaultValue = {}) const;
};

// A word of a text. Also white space and line breaks, if the box's style preserves them.
struct CssRect {
  std::string Text;
  bool HasSpaceBefore = false, HasSpaceAfter = false;
};

struct CssBoxLayout;

// An element of a page, or a run of text in it. Boxes own those inside.
class CssBox : public CssBoxProperties {
 public:
  using List = std::vector<std::unique_ptr<CssBox>>;

  // New boxes are appended to their parent, if they have one.
  static CssBox& CreateBox(HtmlTag tag, CssBox& parent);
  static CssBox& CreateTextBox(std::string text, CssBox& parent);
  static std::unique_ptr<CssBox> CreateBlock();  // the root of a page

  const HtmlTag* Tag() const { return _tag ? &*_tag : nullptr; }  // null for texts and the root
  CssBox* ParentBox() const { return _parentBox; }
  const List& Boxes() const { return _boxes; }  // child boxes, in page order
  const std::string& Text() const { return _text; }
  const std::vector<CssRect>& Words() const { return _boxWords; }  // of its own text
  std::string WordsText() const;                                   // with a space where there was any

  bool IsTag(std::string_view name) const { return _tag && _tag->Name == name; }
  bool IsImage() const { return IsTag("img") || IsTag("iframe"); }  // laid out like a word
  bool IsBlock() const { return Display == "block"; }
  bool IsInline() const { return (Display == "inline" || Display == "inline-block") && !IsTag("br"); }
  bool IsLaidOutInParent() const { return Display != "none" && Position != "fixed"; }  // in the box around it
  bool CutsContent() const { return Overflow == "hidden" && !IsInline() && Display != "table-cell"; }

  std::string GetAttribute(std::string_view name) const;  // empty when there is none
  std::string HrefLink() const { return GetAttribute("href"); }
  std::string Src() const { return GetAttribute("src"); }
  bool Disabled() const { return _tag && _tag->HasAttribute("disabled"); }

  void SetErrorBorder();                           // for a picture that can't be loaded
  std::optional<RTextShadow> TextShadows() const;  // its own, or that of the next box around it

  std::shared_ptr<CssBoxLayout> Layout;  // made by the first layout

 private:
  friend class DomParser;
  CssBox() = default;
  static CssBox& Append(std::unique_ptr<CssBox> box, CssBox& parent);
  std::unique_ptr<CssBox> CreateTwin() const;  // the same element once more, but empty
  void ParseToWords();

  CssBox* _parentBox = nullptr;
  std::optional<HtmlTag> _tag;
  std::string _text;
  std::vector<CssRect> _boxWords;
  List _boxes;
};

}  // namespace platform

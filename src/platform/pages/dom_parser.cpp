#include "platform/pages/dom_parser.h"

#include "engine/core/text.h"
#include "engine/core/utf8.h"
#include "platform/pages/css_parser.h"
#include "platform/pages/html_parser.h"

namespace platform {

namespace {

// The parts of tables, with the `display` value that they can't change.
constexpr std::pair<std::string_view, std::string_view> kTableDisplays[] = {
    {"table", "table"},
    {"tr", "table-row"},
    {"tbody", "table-row-group"},
    {"thead", "table-header-group"},
    {"tfoot", "table-footer-group"},
    {"col", "table-column"},
    {"colgroup", "table-column-group"},
    {"td", "table-cell"},
    {"th", "table-cell"},
    {"caption", "table-caption"},
};

bool IsStyleOnElementAllowed(const CssBox& box, std::string_view name, std::string_view value) {
  if (name != "display") return true;
  const auto row =
      std::ranges::find_if(kTableDisplays, [&](const auto& entry) { return box.IsTag(entry.first); });
  return row == std::end(kTableDisplays) || row->second == value;
}

// Returns the value closest to `display` that the layout knows. The parent, `around`, has such a value
// already.
std::string KnownDisplay(const std::string& display, const CssBox& around) {
  constexpr std::string_view kKnown[] = {"none",      "inline", "inline-block", "block",
                                         "list-item", "table",  "inline-table"};
  const auto has = [](const std::string& text, const char* part) { return text.find(part) != text.npos; };
  if (std::ranges::find(kKnown, display) != std::end(kKnown)) return display;
  const bool isInCell = around.Display == "table-cell" || around.Display == "table-caption";
  if (display.starts_with("table-") && has(around.Display, "table") && !isInCell) return display;
  if (display == "contents" || display == "initial" || display == "unset") return "inline";
  return has(display, "inline") ? "inline-block" : "block";  // such as "inline-flex", and "flow-root"
}

// Whether a part of a selector matches this element. All of the element's classes count as one name.
bool MatchesSelectorPart(const HtmlTag& tag, std::string_view part) {
  const std::string className = "." + core::utf8::ToLower(tag.TryGetAttribute("class"));
  return part == tag.Name ||
         (tag.HasAttribute("class") && (part == className || part == tag.Name + className)) ||
         (tag.HasAttribute("id") && part == "#" + core::utf8::ToLower(tag.TryGetAttribute("id")));
}

bool IsBlockAssignableToBox(const CssBox& box, const CssBlock& block) {
  if (block.Hover) return false;
  if (block.Selectors.empty())
    return block.Class != "a" || !box.IsTag("a") || box.Tag()->HasAttribute("href");
  const CssBox* around = box.ParentBox();
  for (const CssBlockSelectorItem& item : block.Selectors) {
    while (around && !(around->Tag() && MatchesSelectorPart(*around->Tag(), item.Class))) {
      if (item.DirectParent && around->Tag()) return false;
      around = around->ParentBox();
    }
    if (!around) return false;
    around = around->ParentBox();
  }
  return true;
}

void AssignCssBlock(CssBox& box, const CssBlock::PropertyMap& properties) {
  for (const auto& [name, value] : properties) {
    const std::string actual = value == "inherit" ? box.ParentBox()->GetPropertyValue(name) : value;
    if (IsStyleOnElementAllowed(box, name, actual)) box.SetPropertyValue(name, actual);
  }
}

void AssignCssBlocks(CssBox& box, const CssData& styles, std::string_view className) {
  for (const CssBlock& block : styles.GetCssBlock(core::utf8::ToLower(className)))
    if (IsBlockAssignableToBox(box, block)) AssignCssBlock(box, block.Properties);
}

// Attributes that say how an element looks

std::string TranslateLength(const std::string& length) {
  return CssLength(length).HasError ? length + "px" : length;
}

void SetAllBorders(CssBox& box, std::string_view style, std::string_view width) {
  for (const std::string side : {"top", "right", "bottom", "left"}) {
    if (!style.empty()) box.SetPropertyValue("border-" + side + "-style", style);
    if (!width.empty()) box.SetPropertyValue("border-" + side + "-width", width);
  }
}

// Calls `action` for each cell of a table, whether its row stands in the table itself or in a part of it.
template <class Action>
void SetForAllCells(const CssBox& table, const Action& action) {
  for (const auto& part : table.Boxes())
    for (const auto& row : part->Boxes()) {
      if (row->IsTag("td") || row->IsTag("th")) {
        action(*row);
        continue;
      }
      for (const auto& cell : row->Boxes()) action(*cell);
    }
}

void TranslateBorder(CssBox& box, const std::string& value) {
  const bool isTable = box.IsTag("table"), isNone = value == "0";
  SetAllBorders(box, isTable && (isNone || value.empty()) ? "" : "solid", TranslateLength(value));
  if (isTable && !isNone) SetForAllCells(box, [](CssBox& cell) { SetAllBorders(cell, "solid", "1px"); });
}

void TranslateAttributes(CssBox& box) {
  for (const auto& [name, value] : box.Tag()->Attributes) {
    const std::string lower = core::utf8::ToLower(value);
    if (name == "width") {
      box.Width = TranslateLength(value);
    } else if (name == "height" || (name == "size" && box.IsTag("hr"))) {
      box.Height = TranslateLength(value);
    } else if (name == "max-width") {
      box.MaxWidth = TranslateLength(value);
    } else if (name == "max-height") {
      box.MaxHeight = TranslateLength(value);
    } else if (name == "hspace") {
      box.MarginLeft = box.MarginRight = TranslateLength(value);
    } else if (name == "vspace") {
      box.MarginTop = box.MarginBottom = TranslateLength(value);
    } else if (name == "border") {
      TranslateBorder(box, value);
    } else if (name == "bordercolor") {
      box.BorderTopColor = box.BorderRightColor = box.BorderBottomColor = box.BorderLeftColor = lower;
    } else if (name == "cellspacing") {
      box.BorderSpacing = TranslateLength(value);
    } else if (name == "cellpadding") {
      SetForAllCells(box, [padding = TranslateLength(value)](CssBox& cell) {
        cell.PaddingTop = cell.PaddingRight = cell.PaddingBottom = cell.PaddingLeft = padding;
      });
    } else if (name == "size" && box.IsTag("font")) {
      box.FontSize = value;
    } else if (name == "face") {
      box.FontFamily = CssParser::ParseFontFamily(value);
    } else if (name == "color") {
      box.Color = lower;
    } else if (name == "background") {
      box.BackgroundImage = value;
    } else if (name == "bgcolor") {
      box.BackgroundColor = lower;
    } else if (name == "align") {
      const bool isText = value == "left" || value == "center" || value == "right" || value == "justify";
      (isText ? box.TextAlign : box.VerticalAlign) = lower;
    } else if (name == "valign") {
      box.VerticalAlign = lower;
    } else if (name == "nowrap") {
      box.WhiteSpace = "nowrap";
    } else if (name == "dir") {
      box.Direction = lower;
    }
  }
}

// Every style sheet of a page applies to the whole page.
void CascadeParseStyles(const CssBox& box, std::string_view media, std::span<const CssData>& linkedSheets,
                        CssData& styles) {
  for (const auto& child : box.Boxes()) {
    if (box.IsTag("style")) CssParser::ParseStyleSheet(styles, child->Text(), media);
    if (!linkedSheets.empty() && DomParser::IsStylesheetLink(*child)) {
      styles.Combine(linkedSheets.front());
      linkedSheets = linkedSheets.subspan(1);
    }
    CascadeParseStyles(*child, media, linkedSheets, styles);
  }
}

}  // namespace

bool DomParser::IsStylesheetLink(const CssBox& box) {
  return box.IsTag("link") && core::EqualsIgnoringCase(box.GetAttribute("rel"), "stylesheet") &&
         !box.HrefLink().empty();
}

void DomParser::CascadeApplyStyles(CssBox& box, const CssData& styles) const {
  if (const CssBox* parent = box.ParentBox()) box.InheritStyle(*parent);
  if (const HtmlTag* tag = box.Tag()) {
    AssignCssBlocks(box, styles, "*");
    AssignCssBlocks(box, styles, tag->Name);
    const std::string classes = tag->TryGetAttribute("class");
    for (const std::string_view name : core::Split(classes, ' ')) {
      if (name.empty()) continue;
      const std::string className = "." + std::string(name);
      AssignCssBlocks(box, styles, className);
      AssignCssBlocks(box, styles, tag->Name + className);
    }
    if (tag->HasAttribute("id")) AssignCssBlocks(box, styles, "#" + tag->TryGetAttribute("id"));
    TranslateAttributes(box);
    AssignCssBlock(box, CssParser::ParseDeclarations(tag->TryGetAttribute("style")));
    box.Display = KnownDisplay(box.Display, *box.ParentBox());
  }
  if (const CssBox* parent = box.ParentBox()) box.Resolve(*parent, _values);
  if (!box.TextDecoration.empty() && box.Text().empty()) {
    for (const auto& child : box.Boxes()) child->TextDecoration = box.TextDecoration;
    box.TextDecoration.clear();
  }
  for (const auto& child : box.Boxes()) CascadeApplyStyles(*child, styles);
}

// Splits texts into words, and removes white space that has no effect, such as between blocks.
void DomParser::CorrectTextBoxes(CssBox& box) {
  CssBox::List& boxes = box._boxes;
  for (size_t i = boxes.size(); i-- > 0;) {
    CssBox& child = *boxes[i];
    if (child.Text().empty()) {
      CorrectTextBoxes(child);
      continue;
    }
    const auto isInline = [&](size_t index) {
      return index < boxes.size() ? boxes[index]->IsInline() : box.IsInline();
    };
    const bool isKept = !core::IsBlank(child.Text()) || child.WhiteSpace == "pre" ||
                        child.WhiteSpace == "pre-wrap" || boxes.size() == 1 ||
                        (isInline(i - 1) && isInline(i + 1));
    if (isKept)
      child.ParseToWords();
    else
      boxes.erase(boxes.begin() + ptrdiff_t(i));
  }
}

std::unique_ptr<CssBox> DomParser::GenerateCssTree(std::string_view html, std::string_view media) const {
  CssData styles = CssData::Default();
  return GenerateCssTree(html, styles, media);
}

std::unique_ptr<CssBox> DomParser::GenerateCssTree(std::string_view html, CssData& styles,
                                                   std::string_view media,
                                                   std::span<const CssData> linkedSheets) const {
  std::unique_ptr<CssBox> root = HtmlParser::ParseDocument(html);
  CascadeParseStyles(*root, media, linkedSheets, styles);
  CascadeApplyStyles(*root, styles);
  CorrectTextBoxes(*root);
  return root;
}

}  // namespace platform

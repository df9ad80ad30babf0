/*
 * Turns a tree of boxes back into text: the selection as plain text, the page or the selection as
 * mark-up, and an outline of the tree itself. Each walks the boxes recursively and appends to one
 * string. To write a selection as mark-up, SelectedBoxes first walks the tree to find the boxes
 * that belong to it and the element around it, and HtmlWriter then walks it again to write them.
 * Selected words come from the layout, so a box without a layout adds none.
 */
#include "platform/pages/html_writer.h"

#include "engine/core/text.h"
#include "engine/core/utf8.h"
#include "platform/pages/css_parser.h"
#include "platform/pages/html_utils.h"

namespace platform {

namespace {

std::span<const CssPlacedWord> WordsOf(const CssBox& box) {
  return box.Layout ? std::span<const CssPlacedWord>(box.Layout->Words) : std::span<const CssPlacedWord>();
}

// Returns the selected part of a word. If the selection reaches the start or end of the word, the space there
// is included.
std::string SelectedTextOf(const CssPlacedWord& word) {
  if (word.IsImage()) return {};
  // The caller must have checked that the word is selected. A negative start or end means that the
  // selection reaches that side of the word.
  const auto& [start, end, startOffset, endOffset] = *word.Selected;
  // The end is cut first, because both positions count from the start of the word. With start 1
  // and end 4, "planet" becomes "plan" and then "lan".
  std::string text(end < 0 ? word.Word->Text : core::utf8::Prefix(word.Word->Text, size_t(end)));
  if (start >= 0) text.erase(0, core::utf8::Prefix(text, size_t(start)).size());
  if (start < 0 && word.Word->HasSpaceBefore) text.insert(0, 1, ' ');
  if (end < 0 && word.Word->HasSpaceAfter) text += ' ';
  return text;
}

// Returns where the last selected word ends.
size_t AppendSelected(const CssBox& box, std::string& text) {
  size_t end = 0;
  for (const CssPlacedWord& word : WordsOf(box)) {
    if (!word.Selected) continue;
    std::string selected = SelectedTextOf(word);
    // White space between a paragraph's tag and its first word doesn't show.
    if (text.ends_with('\n') && selected.starts_with(' ') && word.Word->HasSpaceBefore) selected.erase(0, 1);
    text += selected;
    end = text.size();
  }
  // Neither this space nor the line breaks below count for `end`, so GetSelectedPlainText can cut
  // those that follow the last selected word.
  if (box.Boxes().empty() && !box.Text().empty() && core::IsBlank(box.Text())) text += ' ';
  if (box.Visibility == "hidden" || box.Display == "none") return end;
  for (const auto& child : box.Boxes()) end = std::max(end, AppendSelected(*child, text));
  // As long as the text is empty, boxes before the selection add no line breaks.
  if (text.empty()) return end;

  const bool isNewLine = text.size() > 1 && text.ends_with('\n');
  if (box.IsTag("hr")) {
    if (!isNewLine) text += '\n';
    text += std::string(80, '-') + '\n';
  }
  if (box.IsBlock() || box.Display == "list-item" || box.Display == "table-row" ||
      box.Display == "table-caption") {
    if (!box.IsTag("br") || !isNewLine) text += '\n';
  } else if (box.Display == "table-cell") {
    text += ' ';
  }
  if (box.IsTag("p") && !text.ends_with("\n\n")) text += '\n';
  return end;
}

// The boxes that contain selected words, and the elements between them.
class SelectedBoxes {
 public:
  explicit SelectedBoxes(const CssBox& root) { Collect(root); }
  bool Contains(const CssBox& box) const { return _boxes.contains(&box); }

  // Returns the innermost element around the selection. A link or bold word that holds all of the selection
  // is copied, too, so that it is pasted as such.
  const CssBox* Root(const CssBox& root) const {
    const CssBox* const innermost = Innermost(root);
    // If a bold word in a paragraph is selected, the innermost element is the bold one. It has no
    // elements inside, so the paragraph is returned, and the bold tags are part of what is copied.
    if (!innermost || HasElements(*innermost)) return innermost;
    const CssBox* around = innermost->ParentBox();
    while (around && !around->Tag()) around = around->ParentBox();
    return around ? around : innermost;
  }

 private:
  const CssBox* Innermost(const CssBox& root) const {
    const CssBox *element = root.Tag() ? &root : nullptr, *box = &root;
    while (box) {
      const CssBox* only = nullptr;
      // Goes down as long as exactly one child belongs to the selection. Where there are more, the
      // last element passed is the innermost one around all of them.
      for (const auto& child : box->Boxes()) {
        if (!Contains(*child)) continue;
        if (only) return element;
        only = child.get();
      }
      if (only && only->Tag()) element = only;
      box = only;
    }
    return element;
  }
  static bool HasElements(const CssBox& box) {
    return std::ranges::any_of(box.Boxes(),
                               [](const auto& child) { return child->Tag() || HasElements(*child); });
  }

  bool Collect(const CssBox& box) {
    bool isSelected =
        std::ranges::any_of(WordsOf(box), [](const auto& word) { return word.Selected.has_value(); });
    // Elements met since the last selected word now turn out to lie between selected words, such
    // as a rule between two paragraphs. Those behind the last selected word stay in `_between` and
    // aren't written.
    if (isSelected) _boxes.insert(_between.begin(), _between.end()), _between.clear();
    for (const auto& child : box.Boxes()) isSelected |= Collect(*child);
    if (isSelected)
      _boxes.insert(&box);
    else if (box.Tag() && !_boxes.empty())
      _between.push_back(&box);
    return isSelected;
  }

  std::set<const CssBox*> _boxes;
  std::vector<const CssBox*> _between;
};

class HtmlWriter {
 public:
  HtmlWriter(HtmlGenerationStyle styleGen, const CssData& styles, const SelectedBoxes* selected,
             const CssBox* selectionRoot)
      : _styleGen(styleGen), _styles(styles), _selected(selected), _selectionRoot(selectionRoot) {}

  void Write(const CssBox& box) {
    const HtmlTag* const tag = box.Tag();
    // Leaves out the element with all that is in it. A box without a tag is walked through in any
    // case, because it may contain selected elements and has no mark-up of its own.
    if (_selected && tag && !_selected->Contains(box)) return;
    if (tag) WriteTag(*tag);
    // Programs that paste HTML from the clipboard use these markers to tell the copied part from
    // the elements around it.
    if (&box == _selectionRoot) Html += "<!--StartFragment-->";
    if (_styleGen == HtmlGenerationStyle::InHeader && box.IsTag("html")) WriteHeader();
    if (!_selected) Html += box.Text();  // as it was written, whether it shows or not
    for (const CssPlacedWord& word : WordsOf(box))
      if (_selected && word.Selected) Html += EncodeHtml(SelectedTextOf(word));
    for (const auto& child : box.Boxes()) Write(*child);
    if (&box == _selectionRoot) Html += "<!--EndFragment-->";
    if (tag && !tag->IsSingle) Html += "</" + tag->Name + ">";
  }

  std::string Html;

 private:
  void WriteTag(const HtmlTag& tag) {
    // WriteStyle merges `class` and `style` into one new `style` attribute, so the old ones must
    // not be written as well.
    const bool isInline = _styleGen == HtmlGenerationStyle::Inline;
    Html += "<" + tag.Name;
    for (const auto& [name, value] : tag.Attributes)
      if (!isInline || (name != "style" && name != "class"))
        Html += " " + name + "=\"" + EncodeHtml(value) + "\"";
    if (isInline) WriteStyle(tag);
    Html += tag.IsSingle ? "/>" : ">";
  }

  // Writes the element's styles, without those that it has by default.
  void WriteStyle(const HtmlTag& tag) {
    CssBlock::PropertyMap own;
    const auto add = [&](const CssBlock::PropertyMap& properties) {
      for (const auto& [name, value] : properties) own.insert_or_assign(name, value);
    };
    // Later values replace earlier ones: first the rules for the tag, then those for the class,
    // then the `style` attribute. If these set a color to black, red and blue, blue is written.
    for (const CssBlock& block : _styles.GetCssBlock(tag.Name)) add(block.Properties);
    for (const CssBlock& block : _styles.GetCssBlock("." + core::utf8::ToLower(tag.TryGetAttribute("class"))))
      add(block.Properties);
    add(CssParser::ParseDeclarations(tag.TryGetAttribute("style")));
    std::string style;
    for (const auto& [name, value] : own) {
      const bool isUsual =
          std::ranges::any_of(CssData::Default().GetCssBlock(tag.Name), [&](const CssBlock& block) {
            const auto usual = block.Properties.find(name);
            return usual != block.Properties.end() && core::EqualsIgnoringCase(usual->second, value);
          });
      if (!isUsual)
        style.append(style.empty() ? "" : " ").append(name).append(": ").append(value).append(";");
    }
    if (!style.empty()) Html += " style=\"" + EncodeHtml(style) + "\"";
  }

  void WriteHeader() {
    Html += "<head>\n<style type=\"text/css\">\n";
    // All blocks of a name are joined into one rule in their order, so a later value still wins
    // over an earlier one.
    for (const auto& [className, blocks] : _styles.Blocks()) {
      Html += className + " { ";
      for (const CssBlock& block : blocks)
        for (const auto& [name, value] : block.Properties) Html += name + ": " + value + ";";
      Html += " }\n";
    }
    Html += "</style>\n</head>\n";
  }

  const HtmlGenerationStyle _styleGen;
  const CssData& _styles;
  const SelectedBoxes* const _selected;  // null: all of the page
  const CssBox* const _selectionRoot;
};

// Children get an indent that is two spaces longer. Boxes without a tag show no `element`, which
// tells them from those that stand for an element.
void AppendBoxTree(const CssBox& box, const std::string& indent, std::string& text) {
  text += indent + "<" + box.Display;
  if (box.Tag()) text += " element=\"" + box.Tag()->Name + "\"";
  if (!box.Words().empty()) text += " words=\"" + std::to_string(box.Words().size()) + "\"";
  if (box.Boxes().empty()) {
    text += "/>\n";
    return;
  }
  text += ">\n";
  for (const auto& child : box.Boxes()) AppendBoxTree(*child, indent + "  ", text);
  text += indent + "</" + box.Display + ">\n";
}

}  // namespace

std::string GetSelectedPlainText(const CssBox& root) {
  std::string text;
  // Cuts what was added behind the last selected word. If nothing is selected, the size is 0 and
  // the text becomes empty.
  text.resize(AppendSelected(root, text));
  return std::string(core::Trim(text));
}

std::string GenerateHtml(const CssBox& root, HtmlGenerationStyle styleGen, const CssData& styles,
                         bool onlySelected) {
  // Must live as long as the writer, which keeps a pointer to it.
  const auto selected = onlySelected ? std::optional<SelectedBoxes>(root) : std::nullopt;
  HtmlWriter writer(styleGen, styles, selected ? &*selected : nullptr,
                    selected ? selected->Root(root) : nullptr);
  writer.Write(root);
  return writer.Html;
}

std::string GenerateBoxTree(const CssBox& root) {
  std::string text;
  AppendBoxTree(root, "", text);
  return text;
}

}  // namespace platform

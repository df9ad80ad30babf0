#include "platform/pages/dom_parser.h"

// Prepares a page's boxes for the layout: inline boxes hold no blocks, and no block holds both kinds.
namespace platform {

std::unique_ptr<CssBox> DomParser::CreateBlockFor(const CssBox& parent) const {
  std::unique_ptr<CssBox> block = CssBox::CreateBlock();
  block->InheritStyle(parent);
  block->Resolve(parent, _values);
  return block;
}

// Turns fixed boxes into blocks. Those that weren't blocks before are only as wide as their content. Table
// rows and columns stay in their table.
void DomParser::CorrectFixedBoxes(CssBox& box) const {
  for (auto& child : box._boxes) {
    CorrectFixedBoxes(*child);
    if (child->Position != "fixed") continue;
    if (child->IsImage() && child->Display != "none") {
      std::unique_ptr<CssBox> picture = std::exchange(child, CreateBlockFor(box));
      child->_parentBox = &box;
      for (const auto property : {&CssBox::Position, &CssBox::Left, &CssBox::Top})
        std::swap((*child).*property, (*picture).*property);
      child->Width = "fit-content";
      if (CssLength(picture->Width).IsPercentage) child->Width = std::exchange(picture->Width, "100%");
      picture->Display = "inline";
      CssBox::Append(std::move(picture), *child);
    } else if (child->IsInline() || child->Display == "table-cell") {
      child->Display = "block";
      if (child->Width == "auto") child->Width = "fit-content";
    } else if (child->Display.starts_with("table-")) {
      child->Position = "static";
    }
  }
}

// Styles can turn any element into a table, a group of rows or a row. Puts what stands in such a table or
// group into rows, and what stands in such a row into cells. Otherwise the layout would leave it out.
void DomParser::CompleteTables(CssBox& box) const {
  const bool isRow = box.Display == "table-row" && !box.IsTag("tr"),
             isGroup = (box.Display == "table-row-group" || box.Display.ends_with("er-group")) &&
                       !box.IsTag("tbody") && !box.IsTag("thead") && !box.IsTag("tfoot"),
             isTable = (box.Display == "table" || box.Display == "inline-table") && !box.IsTag("table");
  if (isRow || isGroup || isTable) {
    CssBox* part = nullptr;  // the new row or cell that neighbouring children share
    for (auto& child : std::exchange(box._boxes, {})) {
      const bool isCell = child->Display == "table-cell",
                 isPart = isRow     ? isCell
                          : isGroup ? child->Display == "table-row"
                                    : child->Display.starts_with("table-") && !isCell;
      if (isPart) {
        part = nullptr;
      } else if (!part && child->IsLaidOutInParent()) {
        part = &CssBox::Append(CreateBlockFor(box), box);
        part->Display = isRow ? "table-cell" : "table-row";
      }
      CssBox::Append(std::move(child), part ? *part : box);
    }
  }
  for (const auto& child : box._boxes) CompleteTables(*child);
}

// Turns each line break into a block: as high as a line if nothing precedes it on its line, otherwise without
// height. Returns true if the next line break would also have nothing before it.
bool DomParser::CorrectLineBreaks(CssBox& box, bool isAtStart) {
  for (const auto& child : box._boxes) {
    if (!child->IsLaidOutInParent()) {
      CorrectLineBreaks(*child, true);
    } else if (child->IsTag("br")) {
      child->Display = "block";
      if (isAtStart) child->Height = ".95em";
      isAtStart = true;
    } else if (child->IsInline()) {
      isAtStart = CorrectLineBreaks(*child, isAtStart && child->_boxWords.empty() && !child->IsImage());
    } else {
      CorrectLineBreaks(*child, true);
      isAtStart = true;
    }
  }
  return isAtStart;
}

static bool StandsAlone(const CssBox& box) { return box.IsLaidOutInParent() && !box.IsInline(); }

bool DomParser::HoldsBlock(const CssBox& box) {
  return std::ranges::any_of(box._boxes, [](const auto& child) {
    return StandsAlone(*child) || (child->IsLaidOutInParent() && HoldsBlock(*child));
  });
}

// <i>a<p>b</p>c</i> becomes <i>a</i><p>b</p><i>c</i>. A link stays around all that it holds.
void DomParser::LiftBlocksOut(CssBox& box) {
  CssBox::List boxes = std::exchange(box._boxes, {});
  const auto add = [&](std::unique_ptr<CssBox> child) { CssBox::Append(std::move(child), box); };
  for (auto& child : boxes) {
    LiftBlocksOut(*child);
    const bool isDivided = child->IsInline() && HoldsBlock(*child);
    if (isDivided && child->IsTag("a")) child->Display = "block";
    if (!isDivided || child->IsTag("a")) {
      add(std::move(child));
      continue;
    }
    std::unique_ptr<CssBox> part;
    for (auto& inside : std::exchange(child->_boxes, {})) {
      if (StandsAlone(*inside) || (!part && !inside->IsLaidOutInParent())) {
        if (part) add(std::exchange(part, nullptr));
        add(std::move(inside));
        continue;
      }
      if (!part) part = child->CreateTwin();
      CssBox::Append(std::move(inside), *part);
    }
    if (part) add(std::move(part));
  }
}

void DomParser::PutInlinesIntoBlocks(CssBox& box) const {
  if (std::ranges::any_of(box._boxes, [](const auto& child) { return StandsAlone(*child); })) {
    CssBox::List boxes = std::exchange(box._boxes, {});
    CssBox* block = nullptr;  // holds neighbouring inline boxes
    for (auto& child : boxes) {
      if (child->IsImage() && StandsAlone(*child)) {
        child->Display = "inline";
        CssBox::Append(std::move(child), CssBox::Append(CreateBlockFor(box), box));
        block = nullptr;
      } else if (StandsAlone(*child)) {
        block = nullptr;
        CssBox::Append(std::move(child), box);
      } else {
        if (!block && child->IsLaidOutInParent()) block = &CssBox::Append(CreateBlockFor(box), box);
        CssBox::Append(std::move(child), block ? *block : box);
      }
    }
  }
  for (const auto& child : box._boxes) PutInlinesIntoBlocks(*child);
}

void DomParser::CorrectNesting(CssBox& root) const {
  CorrectFixedBoxes(root);
  CompleteTables(root);
  CorrectLineBreaks(root, true);
  LiftBlocksOut(root);
  PutInlinesIntoBlocks(root);
}

}  // namespace platform

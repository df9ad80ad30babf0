#pragma once

#include "platform/pages/css_data.h"
#include "platform/pages/css_layout.h"

// Pages as text again.
namespace platform {

// What somebody has selected, with a line for each block.
std::string GetSelectedPlainText(const CssBox& root);

// Where the mark-up has its styles: each element its own, all of them in the header, or none.
enum class HtmlGenerationStyle : int32_t { None, Inline, InHeader };
std::string GenerateHtml(const CssBox& root, HtmlGenerationStyle styleGen, const CssData& styles,
                         bool onlySelected = false);

std::string GenerateBoxTree(const CssBox& root);  // for developers: how elements have become boxes

}  // namespace platform

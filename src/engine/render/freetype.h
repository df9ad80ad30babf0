#pragma once

struct FT_LibraryRec_;

namespace render {

// Shared by fonts and drawings, and kept until the program ends. For the main thread.
FT_LibraryRec_* FreeType();

}  // namespace render

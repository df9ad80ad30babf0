#pragma once

namespace core {

// Where the program finds what it came with, and where it keeps what outlasts it.
class Folders {
 public:
  // $RUDARA_CONTENT, or the folder "content" nearest above the program or the working folder.
  static std::filesystem::path Content();

  // $RUDARA_DATA, or "data" beside the content: each installation has its own. Closed to other users.
  static std::filesystem::path Data();

  static void SetData(std::filesystem::path folder);  // for tests, before anything is read from the old one
};

}  // namespace core

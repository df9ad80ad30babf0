/*
 * Exercises file operations on a real directory, which each test gets for itself and which is
 * removed with all its contents afterwards. The tests fix what happens at the edges: targets that
 * exist, sources that don't, leading byte order marks, and directories that aren't empty. Some
 * failures come as filesystem_error and others as InvalidOperation, and callers depend on which.
 */
#include "foundation/device/file_system.h"

#include <gtest/gtest.h>

#include "engine/core/error.h"

using foundation::FileSystem;

namespace {
struct FileSystemTest : testing::Test {
  FileSystem files;
  std::string root;
  FileSystemTest() {
    std::string path = (std::filesystem::temp_directory_path() / "files-XXXXXX").string();
    // mkdtemp writes the chosen name over the six X's, so it needs the string's own writable
    // buffer.
    root = mkdtemp(path.data());
  }
  ~FileSystemTest() override { std::filesystem::remove_all(root); }
  std::string At(const std::string& name) const { return root + "/" + name; }
};
}  // namespace

TEST_F(FileSystemTest, NeverMovesOrCopiesOntoWhatExists) {
  files.WriteAllText(At("a"), "new");
  files.WriteAllText(At("b"), "old");
  EXPECT_THROW(files.Move(At("a"), At("b")), std::filesystem::filesystem_error);
  EXPECT_THROW(files.Copy(At("a"), At("b"), false), std::filesystem::filesystem_error);
  EXPECT_THROW(files.Move(At("none"), At("c")), std::filesystem::filesystem_error);
  // The three failed calls have left both files as they were.
  EXPECT_EQ(files.ReadAllText(At("a")) + files.ReadAllText(At("b")), "newold");
  files.Move(At("a"), At("c"));
  EXPECT_FALSE(files.Exists(At("a")));
  files.Copy(At("c"), At("b"), true);
  EXPECT_EQ(files.ReadAllText(At("b")), "new");
}

TEST_F(FileSystemTest, ReadsWhatItWrote) {
  // The length is given because the text contains a zero byte, and the literal is split so that
  // "a" is not read as another digit of \xBF.
  const std::string bytes(
      "\xEF\xBB\xBF"
      "a\r\n\0z",
      8);
  files.WriteAllBytes(At("f"), bytes);
  EXPECT_EQ(files.ReadAllBytes(At("f")), bytes);
  EXPECT_EQ(files.ReadAllText(At("f")), bytes.substr(3));
  // OpenWrite keeps the old contents and overwrites from the start, so two of the eight bytes
  // change. Create, below, empties the file first.
  files.OpenWrite(At("f")) << "12";
  EXPECT_EQ(files.ReadAllBytes(At("f")), "12" + bytes.substr(2));
  files.Create(At("f")) << "3";
  EXPECT_EQ(files.ReadAllText(At("f")), "3");
  EXPECT_NEAR(static_cast<double>((core::DateTime::Now() - files.GetLastWriteTimeUtc(At("f"))).count()), 0,
              6e8);
  EXPECT_THROW(files.ReadAllText(At("none")), core::InvalidOperation);
  EXPECT_THROW(files.WriteAllText(root, "x"), core::InvalidOperation);
}

TEST_F(FileSystemTest, FindsFilesByPattern) {
  files.CreateDirectory(At("sub/deep"));
  for (const char* name : {"a.json", "b.json", "a.txt", "sub/c.json", "sub/deep/d.json"})
    files.Create(At(name));
  using enum FileSystem::SearchOption;
  // Without an option the search stays in the top directory, and the result is sorted by name.
  EXPECT_EQ(files.GetFiles(root), (std::vector{At("a.json"), At("a.txt"), At("b.json")}));
  EXPECT_EQ(files.GetFiles(root, "?.js*n", AllDirectories).size(), 4u);
  EXPECT_EQ(files.GetFiles(root, "a*t"), std::vector{At("a.txt")});
  EXPECT_EQ(files.GetDirectories(root), std::vector{At("sub")});
  EXPECT_THROW(files.DeleteDirectory(At("sub"), false), std::filesystem::filesystem_error);
  files.DeleteDirectory(At("sub"), true);
  EXPECT_FALSE(files.DirectoryExists(At("sub")));
  // Deleting a file that is already gone is no error, but deleting a directory this way is.
  files.Delete(At("sub"));
  EXPECT_THROW(files.Delete(root), std::filesystem::filesystem_error);
}

// A container beside what it should hold, for tests that change both.
#pragma once

#include "kt4/volumes/container_check.h"
#include "tests/files/power_cut.h"

#include <gtest/gtest.h>

#include <random>

using Contents = std::map<std::string, std::string>;  // by file

// The span looks into the caller's text without copying it, so the text must outlive the span.
inline std::span<const std::byte> bytes_of(std::string_view text)
{
    return std::as_bytes(std::span(text));
}

inline std::string read_inside(XJContainer& container, const std::string& name)
{
    XJFile file;
    EXPECT_EQ(XJOpenFile(file, container, name, file_mode::read), 0) << name;
    std::string content(static_cast<std::size_t>(XJGetFileEof(file)), '\0');
    EXPECT_EQ(XJReadFile(file, std::as_writable_bytes(std::span(content))), std::ssize(content));
    EXPECT_EQ(XJFileError(file), 0) << name;
    return content;
}

// All files, after every check that there is.
inline Contents contents_of(XJContainer& container)
{
    std::string damaged;
    EXPECT_EQ(check_container(container, damaged), 0) << damaged;
    Contents contents;
    XJDirEntry entry;
    EXPECT_EQ(XJDirStartWalk(container), 0);
    while (XJDirNext(container, entry).ok())
        contents[entry.name] = read_inside(container, entry.name);
    return contents;
}

// Owners are gathered from all the given files before the one entry is salvaged, since
// salvage_file works from them. If gathering fails, its error is the answer and nothing is written
// to the target.
inline Result salvage(XJContainer& container, std::span<const XJDirEntry> files, const XJDirEntry& entry,
    OpenFile& to, std::vector<FileGap>& gaps)
{
    BlockOwners owners;
    const Result gathered = owners.gather(container, files);
    return gathered.ok() ? salvage_file(container, owners, entry, to, gaps) : gathered;
}

inline std::string some_text(std::mt19937& random, std::size_t longest)
{
    // The length runs from 1 to longest, so longest must not be 0. Letters take any byte value,
    // zero included.
    std::string text(random() % longest + 1, '\0');
    for (char& letter : text)
        letter = static_cast<char>(random());
    return text;
}

// Creates, fills, writes over, empties or deletes one of a few files, on both sides alike.
inline void change_something(
    XJContainer& container, Contents& expected, std::mt19937& random, std::size_t longest)
{
    const std::string name = "file " + std::to_string(random() % 9);
    // A missing file is created and an emptied one stays, and both go on to the write below; only
    // deletion ends here. Nine names are few enough that later calls often meet an existing file.
    if (!expected.contains(name)) {
        ASSERT_EQ(XJCreateFile(container, name, 1, id("TEST")), 0);
        expected[name] = "";
    } else if (random() % 8 == 0) {
        ASSERT_EQ(XJDeleteFile(container, name), 0);
        expected.erase(name);
        return;
    } else if (random() % 8 == 0) {
        ASSERT_EQ(XJVoidFileData(container, name), 0);
        expected[name] = "";
    }
    std::string& content = expected[name];
    const std::string text = some_text(random, longest);
    // The write may begin up to 99 bytes behind the end. With 10 bytes of content, at = 50 and a
    // text of 20, the string grows to 70 and bytes 10 to 49 are zero, which the container must
    // give back too. A write inside the content keeps the tail, because the size never shrinks.
    const std::size_t at = random() % (content.size() + 100);
    content.resize(std::max(content.size(), at + text.size()), '\0');
    content.replace(at, text.size(), text);
    XJFile file;
    ASSERT_EQ(XJOpenFile(file, container, name, file_mode::read_write), 0);
    ASSERT_EQ(
        XJWriteFile(file, bytes_of(text), From::start, static_cast<std::int64_t>(at)), std::ssize(text));
}

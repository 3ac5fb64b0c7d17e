// Steps for the files below the home folder: those that the program has written, and those that it is to
// read.
#include "norvo/upkeep/backup_file.h"
#include "tests/drive/steps.h"
#include "tests/drive/story.h"
#include "tests/files/scratch.h"
#include "tests/partners/placed_records.h"

#include <algorithm>
#include <filesystem>
#include <fnmatch.h>
#include <fstream>

namespace drive {

namespace fs = std::filesystem;

// Restores the backup into a file beside it, reads that and removes it again. The header must be
// read first, because restoring needs it.
static std::string unpacked(const fs::path& backup)
{
    const fs::path whole = backup.string() + ".letta";
    norvo::BackupHeader header;
    if (!norvo::read_backup_header(backup, header).ok()
        || !norvo::restore_one_backupfile(backup, whole, 0, header).ok())
        throw StepFailed {backup.string() + " is no whole backup"};
    std::string text = contents_of(whole);
    fs::remove(whole);
    return text;
}

// Looks through all folders below home, but matches the pattern against the file's name alone. Of
// several matches the one changed last counts. It throws when there is none, so callers always get
// a real path.
std::string written_file(const Story& story, const std::string& pattern)
{
    fs::path newest;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(story.home))
        if (entry.is_regular_file() && ::fnmatch(pattern.c_str(), entry.path().filename().c_str(), 0) == 0
            && (newest.empty() || entry.last_write_time() > fs::last_write_time(newest)))
            newest = entry.path();
    if (newest.empty())
        throw StepFailed {"no file " + pattern + " has been written"};
    return newest;
}

// Of a backup, what it holds.
static std::string written_text(const Story& story, const std::string& pattern)
{
    const fs::path newest = written_file(story, pattern);
    if (newest.extension() == norvo::backup_ending)
        return unpacked(newest);
    return contents_of(newest);
}

static void expect_in_file(const Story& story, const Line& line, bool there)
{
    const std::string text = written_text(story, line.label);
    // Fails when the text's presence differs from what is wanted, which serves both "written" and
    // "not written".
    if ((text.find(line.value) != std::string::npos) != there)
        throw StepFailed {"the file reads: " + text.substr(0, 4000)};
}

static void expect_lines(Story& story, const Line& line)
{
    // Counts line ends, so a last line without one isn't counted: "a", a line end and "b" make 1.
    const auto lines = std::ranges::count(written_text(story, line.label), '\n');
    if (std::to_string(lines) != line.value)
        throw StepFailed {"the file has " + std::to_string(lines) + " lines"};
}

// Folders that its name lacks are made too.
static void write_new(const Story& story, const Line& line, const std::string& text)
{
    const fs::path file = fs::path(story.home) / line.label;
    std::error_code there;
    // With an error code this call doesn't throw; a folder that couldn't be made shows when the
    // file is opened.
    fs::create_directories(file.parent_path(), there);
    // Flushed before the test, so that a failed write is noticed as well as a failed opening.
    if (!(std::ofstream(file) << text << std::flush))
        throw StepFailed {line.label + " can't be written"};
}

static void make_file(Story& story, const Line& line)
{
    // "a|b;c" becomes a and b with a tab between, then c on the next line. The added semicolon
    // ends the last line, and neither sign can stand in the text itself.
    std::string text = line.value + ';';
    std::ranges::replace(text, '|', '\t');
    std::ranges::replace(text, ';', '\n');
    write_new(story, line, text);
}

// "FILE 200: text", where "#" is the line's number.
static void add_lines(Story& story, const Line& line)
{
    // The last blank parts name and count, so the name may have blanks of its own.
    const std::size_t blank = line.label.rfind(' ');
    std::ofstream file(fs::path(story.home) / line.label.substr(0, blank), std::ios::app);
    for (int number = 1; number <= std::stoi(line.label.substr(blank + 1)); ++number) {
        std::string text = line.value + '\n';
        std::ranges::replace(text, '|', '\t');
        for (std::size_t at = 0; (at = text.find('#', at)) != text.npos;)
            text.replace(at, 1, std::to_string(10000 + number).substr(1));
        file << text;
    }
    if (!file.flush())
        throw StepFailed {line.label + " can't be written"};
}

static void make_records(Story& story, const Line& line)
{
    write_new(story, line, placed_records(line.value));
}

// As somebody does it in an editor: "words => others", and "=> a line" at the end.
static void change_file(Story& story, const Line& line)
{
    std::string text = written_text(story, line.label);
    const std::size_t arrow = line.value.find("=>");
    // In "old => new" the arrow is at 4: the three letters before its blank are sought, and the
    // new text starts at 4 + 3 = 7. An arrow at 0 leaves nothing to seek, which means a line at
    // the end.
    const std::string old = line.value.substr(0, arrow == 0 ? 0 : arrow - 1);
    std::string now
        = arrow == line.value.npos ? "" : line.value.substr(std::min(arrow + 3, line.value.size()));
    std::ranges::replace(now, '|', '\t');
    const std::size_t place = old.empty() ? text.size() : text.find(old);
    // A missing arrow is only caught here, together with words that the file lacks; nothing has
    // been written by then.
    if (arrow == line.value.npos || place == text.npos)
        throw StepFailed {"the file reads: " + text.substr(0, 4000)};
    // Only the first place is changed. An added line gets its own line end, while a replacement
    // keeps the one that is there.
    text.replace(place, old.size(), old.empty() ? now + '\r' : now);
    std::ofstream(written_file(story, line.label), std::ios::binary) << text << std::flush;
}

// As an installation did that named the packed file otherwise.
static void pack(Story& story, const Line& line)
{
    // The label is a pattern for the file to pack, the value the new backup's name below home. The
    // name given inside is built from it: "x/b.abc" holds "b.SOLV".
    const fs::path packed = fs::path(story.home) / line.value;
    if (!norvo::write_backup(written_file(story, line.label), packed, packed.stem().string() + ".SOLV", 0)
             .ok())
        throw StepFailed {line.label + " can't be packed"};
}

static const Steps steps {
    {"make file", make_file},
    {"add lines", add_lines},
    {"make records", make_records},
    {"change file", change_file},
    {"pack", pack},
    {"written", [](Story& story, const Line& line) { expect_in_file(story, line, true); }},
    {"not written", [](Story& story, const Line& line) { expect_in_file(story, line, false); }},
    {"written lines", expect_lines},
};

}

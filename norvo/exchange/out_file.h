// A file that leaves the firm. It is put together in memory and reaches the disk whole, or not at all; a file
// of the same name stays until then. Where the server left something unanswered meanwhile it isn't written:
// so make it before anything is read for it.
//
//     OutFile file(path);
//     if (const Result placed = file.check_place(); !placed.ok()) ...   // before any long work
//     file.write("...");
//     return file.commit();
#pragma once

#include "database/network/traffic.h"
#include "kt4/base/error.h"
#include "kt4/files/replace.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace norvo {

class OutFile {
public:
    explicit OutFile(std::string path);

    const std::string& path() const { return target; }
    Result check_place() const;  // a file can be made there
    // What a file of that name holds stays, and what is written follows it. Others wait with theirs until
    // this one ends: file_error::open_for_writing.
    Result go_on();

    void write(std::string_view bytes) { content += bytes; }
    Result commit() const;

private:
    std::string target;
    std::string content;
    std::unique_ptr<FileLock> lock;
    database::AnswerWatch answers;
};

// "EMILIA_Out" beside the archive EMILIA; made when it is missing.
Result outgoing_folder(std::string& folder);
Result incoming_folder(std::string& folder);  // "EMILIA_In", likewise
std::vector<std::string> incoming_folders();  // those that are there: beside the program, beside the archive
// For a name that is made of data: without what would lead into another folder.
std::string safe_file_name(std::string_view name);

}

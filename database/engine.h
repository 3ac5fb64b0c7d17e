// The engine behind the client calls. Every call travels as bytes through handle(), whether its session lives
// in this process or on another machine.
#pragma once

#include "kt4/base/error.h"

#include <cstddef>
#include <functional>
#include <span>
#include <string>
#include <vector>

namespace database {

enum class Standing;

Result open_archive(const std::string& path);
// Whether it can be opened, while another one is.
Result try_archive(const std::string& path);
void close_archive();
// Makes an empty archive file; refuses an existing one.
Result create_archive(const std::string& path);

// Gives a whole archive, which lies under another name, its place. Not where the open one lies.
Result put_archive_in_place(const std::string& whole, const std::string& path);

// Copies the open archive, whole, into another file.
Result back_up(const std::string& path, const std::function<bool(int done, int total)>& progress);
std::int64_t changes_of_archive();  // whoever made them: another number tells that there were some since

// A step of what waits for an idle moment; false when there is nothing to do now.
bool tidy_up();

std::string machine_name();          // of this one
std::string name_of_open_archive();  // without folder and ending; empty when there is none
std::int64_t identity_of_open_archive();
void give_identity_to_open_archive();  // unless it has one
bool open_archive_keeps_a_year();      // see keep_a_year
// Tells archives of one name apart, though another program has them open. 0 = not known.
std::int64_t identity_of_archive(const std::string& path);

std::int32_t open_session(std::int32_t client_type);
std::int32_t open_own_session();  // of the program itself, with all rights
// Whoever worked here until the program closed the archive by itself needs no password to go on.
void let_back_in(std::int32_t session, std::int32_t user);
void close_session(std::int32_t session);
// `standing` is that of the session afterwards. Answers answer_lost when nobody can tell whether the disk has
// kept what was written.
Result handle(std::int32_t session, std::span<const std::byte> request, std::vector<std::byte>& reply,
    Standing* standing = nullptr);

}

#pragma once

#include <string>

// Takes all rows of a SQLite file into PostgreSQL: accounts with their passwords and sessions, and all that they have. It throws
// a std::runtime_error where the file is in use or the database isn't empty. One that was interrupted can be begun again.
// Gives how many rows there were.
int64_t MoveToPostgres(const std::string& sqliteFile, const std::string& database, const std::string& europeDatabase);

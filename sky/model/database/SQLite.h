#pragma once

#include <memory>
#include <string>

#include "sky/model/database/ISQLiteConnection.h"
#include "sky/model/database/TableQuery.h"

/// Typed access to SQLite files. A row class is a plain struct with `RowTraits`; its columns are
/// matched by name. Everything that can't be done is an `SQLiteError`.
namespace Corvane::SQLite {

class ISQLiteFactory {
public:
    virtual ~ISQLiteFactory() = default;
    /// Makes an empty database where there is no file. Only a `threadSafe` connection may be used
    /// by several threads.
    virtual std::unique_ptr<ISQLiteConnection> CreateConnection(const std::string& databasePath,
                                                                bool threadSafe) = 0;
    /// For one thread. Neither the file nor its folder is touched.
    virtual std::unique_ptr<ISQLiteConnection> OpenReadOnly(const std::string& databasePath) = 0;
};

class SQLiteFactory : public ISQLiteFactory {
public:
    static ISQLiteFactory& Instance();
    std::unique_ptr<ISQLiteConnection> CreateConnection(const std::string& databasePath,
                                                        bool threadSafe) override;
    std::unique_ptr<ISQLiteConnection> OpenReadOnly(const std::string& databasePath) override;
};

}  // namespace Corvane::SQLite

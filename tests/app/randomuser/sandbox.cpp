/*
 * Uses Landlock to limit where this process can write and to keep it from starting programs. First
 * the environment points home and temporary files into the folder, then a ruleset names the rights
 * to be controlled, two rules give some of them back, and the last call puts it into force.
 * Reading is not among the controlled rights and stays as it was.
 */
#include "sandbox.h"

#include <QFile>
#include <QFileInfo>

#include <fcntl.h>
#include <linux/landlock.h>
#include <sys/prctl.h>
#include <sys/syscall.h>
#include <unistd.h>

static constexpr quint64 writing = LANDLOCK_ACCESS_FS_WRITE_FILE | LANDLOCK_ACCESS_FS_REMOVE_DIR
    | LANDLOCK_ACCESS_FS_REMOVE_FILE | LANDLOCK_ACCESS_FS_MAKE_DIR | LANDLOCK_ACCESS_FS_MAKE_REG
    | LANDLOCK_ACCESS_FS_MAKE_SYM | LANDLOCK_ACCESS_FS_REFER;

static bool allow(int rules, const QString &folder, quint64 access)
{
    // The rule covers all that lies beneath the folder. If it cannot be opened, the descriptor is
    // -1 and the kernel refuses the rule, so the result is false.
    const landlock_path_beneath_attr rule{ .allowed_access = access,
                                           .parent_fd
                                           = open(QFile::encodeName(folder).constData(), O_PATH) };
    const bool isAdded
        = syscall(SYS_landlock_add_rule, rules, LANDLOCK_RULE_PATH_BENEATH, &rule, 0) == 0;
    close(rule.parent_fd);
    return isAdded;
}

bool confineProcessTo(const QString &folder)
{
    for (const char *name : { "HOME", "TMPDIR", "XDG_CONFIG_HOME", "XDG_CACHE_HOME",
                              "XDG_DATA_HOME", "XDG_RUNTIME_DIR" })
        qputenv(name, QFile::encodeName(folder));

    landlock_ruleset_attr handled{};
    // What is handled is denied unless a rule allows it. No rule below names EXECUTE, so it is
    // denied everywhere.
    handled.handled_access_fs = writing | LANDLOCK_ACCESS_FS_EXECUTE;
    const auto rules = int(syscall(SYS_landlock_create_ruleset, &handled, sizeof handled, 0));
    if (rules < 0)
        return false;
    // The order counts: the kernel wants no_new_privs set before an unprivileged process may
    // restrict itself. If a step fails, the later ones are left out and the process stays
    // unconfined.
    const bool isConfined = allow(rules, folder, writing)
        && allow(rules, QFileInfo(folder).path(), LANDLOCK_ACCESS_FS_REMOVE_DIR) // itself, at last
        && prctl(PR_SET_NO_NEW_PRIVS, 1, 0, 0, 0) == 0
        && syscall(SYS_landlock_restrict_self, rules, 0) == 0;
    close(rules);
    return isConfined;
}

/*
 * Enters the program as the handler of a URL scheme, in the user's own registry branch on Windows
 * and elsewhere as a desktop entry that xdg-mime makes the default.
 */
#include "UrlScheme.h"

#include "base/WholeFile.h"

#include <QCoreApplication>

#ifdef Q_OS_WIN

#include <QSettings>

void registerUrlScheme(const QString &scheme, const QString &name)
{
    QSettings classes("HKEY_CURRENT_USER\\Software\\Classes\\" + scheme, QSettings::NativeFormat);
    const QString program = QCoreApplication::applicationFilePath().replace(u'/', u'\\');
    classes.setValue("Default", "URL:" + name + " Protocol");
    classes.setValue("URL Protocol", "");
    // The inner quotes keep a path with spaces in one piece; Windows puts the address in place of
    // %1.
    classes.setValue("shell/open/command/Default", u'"' + program + "\" \"%1\"");
}

#else

#include <QDir>
#include <QFile>
#include <QProcess>
#include <QRegularExpression>
#include <QStandardPaths>

// Escaped twice: once as an argument of a command, and once as a value in the file.
static QString quoted(QString path)
{
    static const QRegularExpression special("([\\\\\"`$])");
    // For example, a$b%c becomes a\$b%c, then a\\$b%c, and at last a\\$b%%c. The percent sign is
    // doubled because a single one begins a field code such as %u.
    path.replace(special, "\\\\1").replace(u'\\', "\\\\").replace(u'%', "%%");
    return u'"' + path + u'"';
}

void registerUrlScheme(const QString &scheme, const QString &name)
{
    const QString program = QCoreApplication::applicationFilePath();
    const QString fileName = QFileInfo(program).fileName() + ".desktop";
    const QString type = "x-scheme-handler/" + scheme;
    // All three values are filled in by one call, so a percent sign in the path isn't taken for a
    // placeholder.
    const QByteArray entry = QStringLiteral("[Desktop Entry]\nType=Application\nName=%1\nExec=%2 %u\nMimeType=%3;\n"
                                            "NoDisplay=true\n")
                                 .arg(name, quoted(program), type)
                                 .toUtf8();

    const QDir folder(QStandardPaths::writableLocation(QStandardPaths::ApplicationsLocation));
    QFile present(folder.filePath(fileName));
    // An unchanged entry ends the work here, so xdg-mime runs only after the entry was written
    // anew.
    if (present.open(QFile::ReadOnly) && present.readAll() == entry)
        return;
    if (writeWholeFile(present.fileName(), entry))
        QProcess::startDetached("xdg-mime", {"default", fileName, type});
}

#endif

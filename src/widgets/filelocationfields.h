#pragma once

#include <QWidget>

class DialogWidgetDirectory;
class QLineEdit;
class QPushButton;

/// The name of a file, with a button to browse for one, above the folder that it lies in.
class FileLocationFields : public QWidget
{
    Q_OBJECT

public:
    struct Texts
    {
        QString nameLabel;
        QString nameHelp;
        QString locationHelp;
    };

    /// Enough for the paths and URIs that people have.
    static constexpr int usefulWidth = 480;

    explicit FileLocationFields(const Texts &texts, QWidget *parent = nullptr);

    [[nodiscard]] QLineEdit *nameEdit() const { return m_pName; }
    /// What a click does is up to the form.
    [[nodiscard]] QPushButton *browseButton() const { return m_pBrowse; }

    [[nodiscard]] QString name() const;
    void setName(const QString &name);
    /// With a "/" at the end; empty for an empty field.
    [[nodiscard]] QString location() const;
    void setLocation(const QString &folder);
    /// Whether the location is a folder that exists.
    [[nodiscard]] bool hasLocation() const;

    /// Absolute and cleaned. A whole path that was pasted as the name holds over the location.
    [[nodiscard]] QString path() const;
    void setPath(const QString &path);

signals:
    /// The name or the location, by whomever.
    void changed();

private:
    QLineEdit *m_pName;
    QPushButton *m_pBrowse;
    DialogWidgetDirectory *m_pLocation;
};

#pragma once

#include <QDialog>
#include <QMap>

class DialogWidgetFilename;
class FileLocationFields;
class QLineEdit;
class QTableWidget;

/// Asks where and how the Doxygen pages of a model are to be written, and remembers it for that
/// model.
class DialogExportHtml : public QDialog
{
    Q_OBJECT

public:
    explicit DialogExportHtml(const QString &namespaceUri, QWidget *parent = nullptr);

    /// Of the root page, with ".dox".
    [[nodiscard]] QString filename() const;
    /// Absolute and cleaned.
    [[nodiscard]] QString directory() const;
    [[nodiscard]] QString prefix() const;
    /// Those of the models that this one may refer to, by URI.
    [[nodiscard]] QMap<QString, QString> additionalPrefixes() const;
    [[nodiscard]] QString doxyfile() const;

    void accept() override;

private:
    void createPrefixTable(int namespaces);
    void load();

    QString m_strNamespaceUri;
    FileLocationFields *m_pFile;
    QLineEdit *m_pPrefix;
    QTableWidget *m_pPrefixes = nullptr; ///< null for the base model
    DialogWidgetFilename *m_pDoxyfile;
};

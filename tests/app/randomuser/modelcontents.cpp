#include "modelcontents.h"

#include "modelfiles/binaryexporter.h"
#include "project/modellocking.h"
#include "project/projectmodel.h"

#include <algorithm>

using namespace Qt::StringLiterals;

ModelContents modelContents()
{
    ModelContents contents;
    const ProjectModel *project = ProjectModel::current();
    for (const ProjectModelNodeModel *model :
         project ? project->models() : QList<ProjectModelNodeModel *>()) {
        const int index = model->namespaceIndex();
        // What a locked model may still follow has a check of its own.
        if (index > 0 && project->isWritableModel(model->namespaceUri())
            && ModelLocking::createInstace()->canEditModel(index))
            contents.insert(model->namespaceUri(), BinaryExporter::fileContent(quint16(index)));
    }
    return contents;
}

QString firstDifference(const QByteArray &before, const QByteArray &now)
{
    const qsizetype position = std::ranges::mismatch(before, now).in1 - before.begin();
    const auto readable = [position](const QByteArray &content) {
        QString text
            = QString::fromLatin1(content.mid(std::max<qsizetype>(position - 150, 0), 300));
        text.removeIf([](QChar c) { return !c.isPrint(); });
        return text;
    };
    return u"\n-%1\n+%2"_s.arg(readable(before), readable(now));
}

QString firstDifference(const ModelContents &before, const ModelContents &now)
{
    for (const auto &[uri, content] : before.asKeyValueRange()) {
        if (now.value(uri) != content)
            return uri + firstDifference(content, now.value(uri));
    }
    return {};
}

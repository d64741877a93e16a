"""What every maker shares: make only what changed, over all cores.

    jobs = [Job(f"texts/{path.stem}.json", convert, (path.read_text(),)) for path in sources]
    make("texts", out, jobs, tools=[Path(__file__)])

A job is judged by the content of its arguments, never by times or places, so a made folder may be copied or moved.
"""
import hashlib
import json
import os
import sys
from pathlib import Path
from typing import Callable, NamedTuple


class Fault(Exception):
    """What is wrong with a source or with what became of it, in words for whoever edited it."""


class Job(NamedTuple):
    output: str        # the file to write, below the made folder
    action: Callable   # action(path, *arguments) writes it or raises a Fault; a function at the top of a module
    arguments: tuple   # all that it is made from: plain values, records of them, a Path for the content of a file


def make(maker, out, jobs, tools=()):
    """Runs the jobs whose arguments or `tools` (the maker's own files) changed; long ones should come first.

    Removes what this maker once made and no longer does. Ends the program with the faults, if there are any.
    """
    out = Path(out)
    ledger = out / ".hashes" / f"{maker}.json"
    made = _read(ledger)
    common = _hash(tools)
    wanted = {job.output: _hash((common, job.action.__name__, *job.arguments)) for job in jobs}
    if len(wanted) < len(jobs):
        names = [job.output for job in jobs]
        sys.exit(f"{maker}: made twice: {', '.join(name for name in wanted if names.count(name) > 1)}")
    stale = [job for job in jobs if made.get(job.output) != wanted[job.output] or not (out / job.output).exists()]
    gone = made.keys() - wanted.keys()
    if not stale and not gone:
        return
    for name in gone:
        (out / name).unlink(missing_ok=True)
        del made[name]

    # Until a job has passed, its file counts as unmade: the run may be broken off at any moment.
    made.update((job.output, "") for job in stale)
    _write(ledger, made)
    print(f"making {len(stale)} of {len(jobs)} files", flush=True)
    faults = []
    try:
        for name, fault in _run_all(out, stale):
            if fault:
                faults.append(f"{name}: {fault}")
            else:
                made[name] = wanted[name]
    finally:
        _write(ledger, made)
    if faults:
        sys.exit("\n".join(sorted(faults)))


def make_together(maker, out, sources, action, arguments=()):
    """For files that come out of one piece of work: `action(*arguments)` gives {name: text, or data to write as JSON}.

    It runs when an argument or a file below the folders `sources` changed.
    """
    out = Path(out)
    ledger = out / ".hashes" / f"{maker}.json"
    made = _read(ledger)
    files = sorted(path for folder in sources for path in folder.rglob("*")
                   if path.is_file() and path.suffix not in (".md", ".pyc", ".svg"))
    wanted = _hash((*files, *(path.name for path in files), *arguments))
    if made and all(value == wanted and (out / name).exists() for name, value in made.items()):
        return
    contents = action(*arguments)
    _write(ledger, dict.fromkeys(contents, ""))
    for name in made.keys() | contents.keys():
        (out / name).unlink(missing_ok=True)  # a copied folder may share its files with the original
    for name, content in contents.items():
        (out / name).parent.mkdir(parents=True, exist_ok=True)
        text = content if isinstance(content, str) else json.dumps(content, ensure_ascii=False, indent=1) + "\n"
        (out / name).write_text(text, encoding="utf-8")
    _write(ledger, dict.fromkeys(contents, wanted))


def _run_all(out, jobs):
    from multiprocessing import Pool  # takes longer to import than a run takes that has nothing to do
    with Pool() as pool:
        yield from pool.imap_unordered(_run, [(out, job) for job in jobs])


def _run(task):
    out, job = task
    path = out / job.output
    path.parent.mkdir(parents=True, exist_ok=True)
    path.unlink(missing_ok=True)  # a copied folder may share its files with the original
    try:
        job.action(path, *job.arguments)
    except Fault as fault:
        return job.output, str(fault)
    return job.output, None


def _hash(values):
    digest = hashlib.sha256()
    for value in values:
        digest.update(hashlib.sha256(value.read_bytes() if isinstance(value, Path) else repr(value).encode()).digest())
    return digest.hexdigest()


def _read(ledger):
    try:
        return json.loads(ledger.read_text())
    except (OSError, ValueError):
        return {}


def _write(ledger, made):
    ledger.parent.mkdir(parents=True, exist_ok=True)
    draft = ledger.with_suffix(".new")
    draft.write_text(json.dumps(made, indent=1, sort_keys=True))
    os.replace(draft, ledger)

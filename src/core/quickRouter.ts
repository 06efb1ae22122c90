import { withBranch } from './routeBranch';

// The router calls what it exports here, so a quicker one can take its place. It has to be there before the router starts.
const router = require('expo-router/build/fork/getStateFromPath');
router.getStateFromPath = withBranch(router.getStateFromPath);
